// Shows the values of the browsed object's attributes, one at a time.
#include "client/support/library/dialogs/attribute_dialog.h"
#include "orvex/client_support.h"

namespace support {
namespace {

class AttributeInfoDialog : public AttributeDialog {
public:
    using AttributeDialog::AttributeDialog;

private:
    void OnInit() override
    {
        PositionDialog(Window());
        if (OfferCollections())
            NameObjectInCaption();
    }

    void OnCommand(int id, int notification) override
    {
        if (id == IDC_SHOW_VALUE || (id == IDC_ATTRIBUTES && notification == LBN_DBLCLK))
            ShowValue();
        else if (id == IDOK || id == IDCANCEL)
            End(id == IDOK);
        else
            AttributeDialog::OnCommand(id, notification);
    }

    void NameObjectInCaption() const
    {
        constexpr size_t kLongestTitle = 49;
        constexpr size_t kLongestCaption = 59;
        char title[kLongestTitle + 1] = "";
        GetWindowTextA(Window(), title, sizeof title);
        SetWindowTextA(Window(), (title + (":" + ObjectName())).substr(0, kLongestCaption).c_str());
    }

    void ShowValue() const
    try {
        if (const auto attribute = RequireAttribute())
            Tell(ValueText(attribute->id), attribute->name);
    } catch (const std::bad_alloc&) {
        MessageBoxA(Window(), "MEM-1", "INFO", MB_OK);
    }

    std::string ValueText(const VEV_ATTR_ID& attribute) const
    {
        std::vector<Value> values;
        if (LookUp(BrowseList().CurrentScope(), ObjectName(), {attribute}, values))
            return "Net Error";
        const std::string text = values.front().Text();
        return text.empty() ? "value not defined" : text;
    }
};

} // namespace
} // namespace support

INT_PTR CALLBACK AttrInfoDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam)
{
    return base::PlainDialog::Host<support::AttributeInfoDialog, HWND>(dialog, message, wParam, lParam);
}
