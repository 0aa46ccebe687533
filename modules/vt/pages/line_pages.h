// The two pages of an asynchronous connection: its direct lines and its dial-outs. They change the connection at once.
#pragma once

#include "modules/vt/list_control/owner_draw_list.h"
#include "modules/vt/pages/connection_page.h"
#include "modules/vt/pages/line_dialogs.h"

#include <span>

namespace vt {

class CLinesPage : public CZelVTConnPg {
public:
    struct Column {
        UINT heading;
        /// The column is wide enough for this.
        const char* sample;
    };

    struct Action {
        UINT button;
        UINT command;
    };

    struct Layout {
        UINT dialog;
        UINT list;
        UINT menu;
        Action add;
        Action modify;
        Action remove;
        std::span<const Column> columns;
    };

protected:
    using Row = std::vector<std::string>;

    CLinesPage(Editing& editing, const Layout& layout);

    virtual std::vector<Row> Rows() const = 0;
    /// Runs the dialog for a line, or for a new one when `index` is past the last. False after Cancel.
    virtual bool Edit(size_t index) = 0;
    virtual void Erase(size_t index) = 0;

private:
    void OnInitDialog() override;
    void Fill(int selection = -1) const;
    void EditRow(int row);
    void OnDelete();
    void OnLinesChanged(int selection);
    bool HasSelection() const { return m_list.SelectedRow() >= 0; }
    bool HasOneSelected() const { return m_list.SelectedRows().size() == 1; }
    void EnableButtons() const;

    const Layout& m_layout;
    COwnerDrawListCtrl m_list;
};

template <typename Line, typename Dialog, std::vector<Line> CVTSerial::*kLines>
class CLinesPageOf : public CLinesPage {
protected:
    using CLinesPage::CLinesPage;

    virtual Row RowOf(const Line& line) const = 0;

private:
    std::vector<Line>& Lines() const { return Connection<CVTSerial>().*kLines; }

    std::vector<Row> Rows() const override
    {
        std::vector<Row> rows;
        for (const Line& line : Lines())
            rows.push_back(RowOf(line));
        return rows;
    }

    bool Edit(size_t index) override
    {
        const bool isNew = index >= Lines().size();
        Dialog dialog(isNew ? Line() : Lines()[index]);
        if (dialog.DoModal() != IDOK)
            return false;
        (isNew ? Lines().emplace_back() : Lines()[index]) = dialog.Line();
        return true;
    }

    void Erase(size_t index) override { Lines().erase(Lines().begin() + index); }
};

class CZelVTDirectPage : public CLinesPageOf<CVTDirect, CDirectParamsDlg, &CVTSerial::directLines> {
public:
    explicit CZelVTDirectPage(Editing& editing);

private:
    Row RowOf(const CVTDirect& line) const override;
};

class CZelVTDialOutPage : public CLinesPageOf<CVTDialOut, CDialOutParamsDlg, &CVTSerial::dialOuts> {
public:
    explicit CZelVTDialOutPage(Editing& editing);

private:
    Row RowOf(const CVTDialOut& line) const override;
};

} // namespace vt
