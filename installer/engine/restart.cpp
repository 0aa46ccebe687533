#include "installer/engine/restart.h"

#include "installer/archive/install_file.h"
#include "platform/base/files.h"
#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"

#include <windows.h>

namespace installer {
namespace {

constexpr char kRenameSection[] = "rename";

bool IsRename(std::string_view line, std::string_view target, std::string_view source)
{
    const size_t equals = line.find('=');
    return equals != line.npos && base::EqualsNoCase(base::Trim(line.substr(0, equals)), target) &&
           base::EqualsNoCase(base::Trim(line.substr(equals + 1)), source);
}

} // namespace

void ReplaceAtRestart(const CInstallPath& source, const CInstallPath& target)
{
    if (source.ReplaceWhenWindowsStarts(target))
        return;
    if (GetLastError() != ERROR_CALL_NOT_IMPLEMENTED)
        ThrowLastFileError();
    CRenameListWriter(CInstallPath(SpecialFolder::Windows) / "wininit.ini").Add(target.Text(), source.Text());
}

void CRenameListWriter::Add(const std::string& target, const std::string& source) const
{
    auto content = m_file.Exists() ? base::ReadWholeFile(m_file.Text()) : std::string();
    if (!content)
        ThrowLastFileError();
    if (!content->empty() && !content->ends_with('\n'))
        *content += "\r\n";

    size_t place = content->size();
    bool inSection = false;
    for (const std::string_view line : base::Split(*content, '\n')) {
        const std::string_view text = base::Trim(line);
        if (!text.starts_with('[')) {
            if (inSection && IsRename(text, target, source))
                return;
        } else if (inSection) {
            place = line.data() - content->data();
            break;
        } else {
            inSection = base::EqualsNoCase(base::Trim(text.substr(1, text.find(']') - 1)), kRenameSection);
        }
    }
    const std::string header = inSection ? "" : base::Format("[%s]\r\n", kRenameSection);
    Rewrite(content->insert(place, header + base::Format("%s=%s\r\n", target.c_str(), source.c_str())));
}

void CRenameListWriter::Rewrite(const std::string& content) const
{
    CInstallPath draft = m_file;
    if (!draft.MakeUniqueName())
        ThrowLastFileError();
    const base::ScopeExit discard([&] { draft.Delete(); });

    CInstallFile file;
    file.OpenForWrite(draft.Text());
    file.Write({reinterpret_cast<const uint8_t*>(content.data()), content.size()});
    file.Close();
    if (!draft.Replace(m_file))
        ThrowLastFileError();
}

} // namespace installer
