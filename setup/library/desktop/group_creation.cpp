#include "platform/base/files.h"
#include "platform/base/plain_dialog.h"
#include "platform/base/strings.h"
#include "setup/library/desktop/progman.h"
#include "setup/library/desktop/program_group.h"
#include "setup/library/install/install_set.h"
#include "setup/library/registry/keys.h"

#include <cstring>

namespace setup {
namespace {

constexpr char kItemsSection[] = "progman";
constexpr char kOutsideCommandMark = '*';
constexpr char kResourceFolderMark = '$';

/// The start of the record in which Program Manager keeps a group.
struct GroupRecord {
    char signature[4];
    uint32_t checksumAndSize;
    RECT normalPlace;
    POINT minimizedPlace;
    uint8_t showCommand;
};
static_assert(offsetof(GroupRecord, showCommand) == 32);

/// A text as one argument of a command, which its punctuation must not be able to end.
std::string Argument(std::string text)
{
    if (text.find_first_of(",()[]") == std::string::npos)
        return text;
    std::erase(text, '"');
    return '"' + text + '"';
}

std::string DefaultDescription(std::string_view command)
{
    const std::string name = base::FileNameOf(command.substr(command.starts_with(kOutsideCommandMark)));
    return name.substr(0, name.find('.'));
}

std::string AddItemCommand(std::string command, const std::string& description, const std::string& icon)
{
    const std::string resources = ResourcePath(SetupLocation());
    if (const size_t mark = command.find(kResourceFolderMark); mark != std::string::npos)
        command.replace(mark, 1, ShortenIfBlank(resources) + "\\");
    const bool isOutside = command.starts_with(kOutsideCommandMark);
    command = isOutside ? command.substr(1) : ShortenIfBlank(base::JoinPath(ClientPath(), command));

    std::vector<std::string> fields{Argument(command), Argument(description)};
    if (!icon.empty())
        fields.push_back(Argument(ResourcePath(icon)));
    if (isOutside) {
        constexpr size_t kFieldsBeforeWorkingFolder = 6;
        fields.resize(kFieldsBeforeWorkingFolder);
        fields.push_back(Argument(resources));
    }
    return "[AddItem(" + base::Join(fields, ",") + ")]";
}

/// Returns their number.
int AddItems(const Progman& progman, const std::vector<std::string>& keys, bool isNewGroup)
{
    const base::ProfileFile ini = SetupIni();
    int count = 0;
    for (const std::string& key : keys) {
        const std::string command = ini.Text(kItemsSection, key);
        if (command.empty())
            continue;
        ++count;
        const std::string description =
            SetupDescriptions().Text(kItemsSection, key, DefaultDescription(command).c_str());
        if (!isNewGroup)
            progman.ProgmanExecute("[ReplaceItem(" + Argument(description) + ")]", 1);
        progman.ProgmanExecute(AddItemCommand(command, description, ini.Text("progman_icons", key)), 1);
    }
    return count;
}

RECT PlaceFor(int items)
{
    constexpr int kCorner = 30, kItemWidth = 80, kRowHeight = 100, kItemsPerRow = 5;
    return {kCorner, kCorner, kCorner + std::min(items, kItemsPerRow) * kItemWidth,
            kCorner + (items / kItemsPerRow + 1) * kRowHeight};
}

/// Program Manager writes the record in its own time.
base::RegistryKey AwaitGroupKey(const std::string& group)
{
    constexpr int kTries = 10;
    constexpr DWORD kPause = 1000;
    for (int tries = 1;; ++tries, Sleep(kPause)) {
        auto key = OpenMachineKey("SOFTWARE\\Program Groups\\" + group, KEY_READ | KEY_WRITE);
        if (key || tries == kTries)
            return key;
    }
}

void SizeGroupWindow(const std::string& group, int items)
{
    const auto key = AwaitGroupKey(group);
    auto bytes = key.ReadBinary(nullptr);
    GroupRecord record;
    if (!bytes || bytes->size() < sizeof record || std::memcmp(bytes->data(), "PMCC", sizeof record.signature) != 0)
        return;
    std::memcpy(&record, bytes->data(), sizeof record);
    record.normalPlace = PlaceFor(items);
    record.minimizedPlace = {-1, -1};
    record.showCommand = SW_SHOWNORMAL;
    std::memcpy(bytes->data(), &record, sizeof record);
    key.Write(nullptr, REG_BINARY, bytes->data(), bytes->size());
}

/// False when nobody answers.
bool ChangeGroups(const std::string& group, const std::string& previous)
{
    const Progman progman;
    if (!progman)
        return false;
    const bool isNewGroup = !base::EqualsNoCase(group, previous);
    if (isNewGroup && !previous.empty())
        progman.ProgmanExecute("[DeleteGroup(" + Argument(previous) + ")]", 2);

    const std::vector<std::string> keys = SetupIni().Keys(kItemsSection);
    if (group.empty() || keys.empty())
        return true;
    progman.ProgmanExecute("[CreateGroup(" + Argument(group) + ")]", 2);
    CreateMachineKey(kDesktopKey).WriteString("ProgmanGroup", group);
    SizeGroupWindow(group, AddItems(progman, keys, isNewGroup));
    return true;
}

/// Program Manager comes to the front while it works, and takes a moment to settle.
void ReturnTo(HWND window)
{
    constexpr DWORD kSettlingTime = 3000, kRepaintPause = 200;
    constexpr int kRepaintRounds = 10;
    Sleep(kSettlingTime);
    SetForegroundWindow(window);
    for (int round = 0; round < kRepaintRounds; ++round, Sleep(kRepaintPause))
        base::PumpMessages();
}

} // namespace

void InstallProgramGroup(const std::string& group, const std::string& previous)
{
    if (group.empty() && previous.empty())
        return;
    const HWND foreground = GetForegroundWindow();
    if (ChangeGroups(group, previous))
        ReturnTo(foreground);
}

} // namespace setup
