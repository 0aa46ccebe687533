// The dialogs that ask for one thing.
#pragma once

#include "modules/dvda/formats/attribute_collection.h"
#include "modules/dvda/formats/stored_texts.h"
#include "modules/framework/control_help.h"

namespace dvda {

template <typename Answer>
class CChoiceDlg : public modules::CModuleDialog {
public:
    /// Nothing when the user cancels.
    std::optional<Answer> Ask() { return DoModal() == IDOK ? std::optional(m_answer) : std::nullopt; }

protected:
    explicit CChoiceDlg(UINT templateId, Answer offered = {}) : CModuleDialog(templateId), m_answer(std::move(offered))
    {
    }

    /// OK stays disabled until one of these is clicked.
    void AwaitChoice(std::initializer_list<UINT> radios)
    {
        for (const UINT radio : radios)
            OnClick(radio, [this, radio] { EnableItem(IDOK, IsChecked(radio)); });
    }

    Answer m_answer;
};

class CPatternEditDlg : public CChoiceDlg<std::string> {
public:
    explicit CPatternEditDlg(std::string pattern);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
};

class CModifyDownloadDlg : public CChoiceDlg<DownloadKinds> {
public:
    CModifyDownloadDlg();

private:
    void DoDataExchange(appfw::DataExchange& data) override;
};

class CAttrDisplayIndexDlg : public CChoiceDlg<AttributeUse> {
public:
    CAttrDisplayIndexDlg();

private:
    void DoDataExchange(appfw::DataExchange& data) override;
};

/// The answer is the use that an attribute must have to be written.
class CWriteAttributesDlg : public CChoiceDlg<AttributeUse> {
public:
    CWriteAttributesDlg();

private:
    void DoDataExchange(appfw::DataExchange& data) override;
};

struct AttributeImport {
    AttributeUse use;
    bool keepsCurrent = false;
};

class CReadAttributesDlg : public CChoiceDlg<AttributeImport> {
public:
    CReadAttributesDlg();

private:
    void DoDataExchange(appfw::DataExchange& data) override;
};

} // namespace dvda
