#include "installer/wizard/billboards.h"

#include "installer/resource.h"
#include "installer/wizard/install_app.h"

#include <algorithm>

namespace installer {
namespace {

constexpr UINT kBillboards[] = {IDD_THANKS_BILLBOARD, IDD_PICTURE_BILLBOARD, IDD_README_BILLBOARD};
constexpr uint64_t kCount = std::size(kBillboards);

class CBillboard : public CSetupDialog {
public:
    CBillboard(CInstallApp& app, UINT templateId) : CSetupDialog(templateId), m_app(app) {}

    /// The keyboard stays with the page, for its Cancel button.
    bool ShowInactive()
    {
        if (!CreateModeless(m_app.MainWnd()))
            return false;
        OwnWindow();
        ShowWindow(*this, SW_SHOWNA);
        return true;
    }

protected:
    void OnInitDialog() override
    {
        PositionWindow(*this, {1, 2}, {1, 3});
        SetFontEverywhere(m_app.fonts.Normal(*this));
        if (m_app.batchMode)
            ShrinkToNothing();
    }

private:
    void OnOK() override {}
    void OnCancel() override {}

    CInstallApp& m_app;
};

class CPictureBillboard : public CBillboard {
public:
    explicit CPictureBillboard(CInstallApp& app) : CBillboard(app, IDD_PICTURE_BILLBOARD)
    {
        OnMessage(WM_ERASEBKGND, [this](const appfw::Message& message) {
            DrawBitmap(m_picture, reinterpret_cast<HDC>(message.wParam));
            return TRUE;
        });
        OnMessage(WM_CTLCOLORSTATIC, [](const appfw::Message& message) {
            SetBkMode(reinterpret_cast<HDC>(message.wParam), TRANSPARENT);
            return reinterpret_cast<LRESULT>(GetStockObject(NULL_BRUSH));
        });
    }

private:
    void OnInitDialog() override
    {
        SetBounds({0, 0, m_picture.Size().cx, m_picture.Size().cy});
        CBillboard::OnInitDialog();
    }

    const appfw::CBitmap m_picture = appfw::CBitmap::Load(IDB_BILLBOARD);
};

std::unique_ptr<CBillboard> MakeBillboard(CInstallApp& app, UINT templateId)
{
    if (templateId == IDD_PICTURE_BILLBOARD)
        return std::make_unique<CPictureBillboard>(app);
    return std::make_unique<CBillboard>(app, templateId);
}

} // namespace

void BillboardSequence::StartBillboards(uint32_t total)
{
    m_scale = total;
    UpdateBillboards(0);
}

void BillboardSequence::UpdateBillboards(uint32_t position)
{
    const int index = m_scale ? std::min(position * kCount / m_scale, kCount - 1) : 0;
    if (index == m_index)
        return;
    std::unique_ptr<CBillboard> next = MakeBillboard(m_app, kBillboards[index]);
    if (!next->ShowInactive())
        return;
    m_current = std::move(next);
    m_index = index;
    m_current->PaintNow();
    m_app.MainWnd().PaintNow();
}

} // namespace installer
