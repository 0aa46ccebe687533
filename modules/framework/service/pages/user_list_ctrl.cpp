#include "modules/framework/service/pages/user_list_ctrl.h"

#include "console/plugin/settings.h"
#include "lib/wire/outcome.h"
#include "modules/framework/service/pages/resource.h"
#include "platform/appfw/menu.h"
#include "platform/base/registry.h"

#include <map>

namespace modules {
namespace {

constexpr char kViewValue[] = "UserPgStyle";

constexpr int kSmallImage = 16;
constexpr int kLargeImage = 32;
constexpr int kIconsPerRow = 2;

// The cells of the two bitmaps. A service's is kServiceImages plus its category.
constexpr int kOtherImage = 0;
constexpr int kUserImage = 1;
constexpr int kListImage = 2;
constexpr int kServiceImages = 2;
constexpr int16_t kLastDrawnCategory = 20;

struct View {
    UINT command;
    DWORD mode;
};

constexpr View kViews[] = {{ID_USERS_LARGE_ICONS, LVS_ICON},
                           {ID_USERS_SMALL_ICONS, LVS_SMALLICON},
                           {ID_USERS_REPORT, LVS_REPORT},
                           {ID_USERS_LIST, LVS_LIST}};

base::RegistryKey ViewSettings()
{
    return base::RegistryKey::Create(HKEY_CURRENT_USER, std::string(console::kModulesKey) + "Settings");
}

void SaveStyle(DWORD mode)
{
    ViewSettings().WriteDword(kViewValue, mode);
}

int ServiceImage(int16_t kind)
{
    if (kind == category::kScripted)
        return kServiceImages + category::kFile;
    return kind >= 0 && kind <= kLastDrawnCategory ? kServiceImages + kind : kOtherImage;
}

} // namespace

CUserListCtrl::CUserListCtrl(CZelServiceDoc& document)
    : m_document(document), m_smallImages(kSmallImage, kSmallImage), m_largeImages(kLargeImage, kLargeImage)
{
    m_smallImages.Add(appfw::CBitmap::Load(IDB_USERS_SMALL).Get());
    m_largeImages.Add(appfw::CBitmap::Load(IDB_USERS_LARGE).Get());

    for (const View view : kViews) {
        OnCommand(view.command, [this, view] { ChooseView(view.mode); });
        OnUpdate(view.command, [this, view](appfw::CommandState& state) {
            state.checked = Mode() == view.mode;
            state.radio = true;
        });
    }
    OnCommand(ID_REFRESH_USERS, &CUserListCtrl::OnRefresh);
    OnKey(VK_F5, &CUserListCtrl::OnRefresh);
    OnMessage(WM_CONTEXTMENU, [this](const appfw::Message& message) {
        OnRightClick(message);
        return 0;
    });
}

void CUserListCtrl::Init()
{
    const int width = appfw::Width(ClientRect());
    const int nameWidth = width * 3 / 4;
    AddColumn(IDS_USER_COLUMN);
    AddColumn(IDS_COUNT_COLUMN, 0, LVCFMT_RIGHT);
    SetColumnWidth(0, nameWidth);
    SetColumnWidth(1, width - nameWidth);
    SetImages(m_smallImages.Get(), LVSIL_SMALL);
    SetImages(m_largeImages.Get(), LVSIL_NORMAL);
    // A full name has no blanks at which it could wrap, so it needs a wide place under its icon.
    Send(LVM_SETICONSPACING, 0, MAKELPARAM((width - GetSystemMetrics(SM_CXVSCROLL)) / kIconsPerRow, 2 * kLargeImage));
    SetMode(ViewSettings().ReadDword(kViewValue).value_or(LVS_ICON) & LVS_TYPEMASK);
}

void CUserListCtrl::OnRefresh()
{
    const appfw::WaitCursor wait;
    Clear();
    m_document.PositionUsersAtStart();

    std::vector<std::string> names;
    std::map<std::string, int> sessions;
    while (const std::string* name = m_document.ReadNextUser()) {
        if (++sessions[*name] == 1)
            names.push_back(*name);
    }
    // Waiting for a silent directory once is enough.
    bool isSilent = false;
    for (const std::string& name : names) {
        const int image = isSilent ? kOtherImage : ImageOf(name);
        isSilent = isSilent || wire::IsOutage(m_nameSpace.ObjectErrorCode());
        InsertRow(0, {name, std::to_string(sessions[name])}, sessions[name], image);
    }
}

int CUserListCtrl::ImageOf(const std::string& name)
{
    m_nameSpace.SetASCIIName(name);
    switch (m_nameSpace.ObjectType()) {
    case dirvale::kUser:
        return kUserImage;
    case dirvale::kList:
        return kListImage;
    case dirvale::kService:
        return ServiceImage(m_document.GetProgCat(name));
    default:
        return kOtherImage;
    }
}

void CUserListCtrl::ChooseView(DWORD mode)
{
    if (mode != Mode()) {
        SetMode(mode);
        SaveStyle(mode);
    }
    OnRefresh();
}

void CUserListCtrl::OnRightClick(const appfw::Message& contextMenu)
{
    const bool fromKeyboard = contextMenu.lParam == -1;
    const POINT point = fromKeyboard ? appfw::Centre(ScreenRect()) : contextMenu.Point();
    const int row = fromKeyboard ? SelectedRow() : HitTest(ToClient(point));

    const appfw::CMenu bar = appfw::CMenu::Load(IDR_USERS_MENU);
    const appfw::CMenu popup = bar.Submenu(0);
    popup.Submenu(0).Update(*this);
    popup.Enable(ID_USER_PROPERTIES, row >= 0);
    popup.Track(point, *this);
}

} // namespace modules
