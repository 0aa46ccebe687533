#include "client/shell/context_menu/patterns_dialog.h"

#include "client/shell/common/server.h"
#include "client/shell/context_menu/resources/resource_ids.h"
#include "platform/base/plain_dialog.h"
#include "platform/base/profile_file.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <functional>

namespace shell {
namespace {

using Patterns = std::vector<std::string>;

constexpr char kSection[] = "DVDA";
constexpr char kKey[] = "patterns";
constexpr char kNoPatterns[] = "$$$";
constexpr size_t kLongestTyped = 63;

bool IsPattern(std::string_view text)
{
    constexpr size_t kLongestParts[] = {31, 14, 14};
    const auto fits = [](std::string_view part, size_t longest) { return !part.empty() && part.size() <= longest; };
    // A comma separates the stored patterns.
    return text.find('*') != text.npos && text.find(',') == text.npos &&
           std::ranges::equal(base::Split(text, '@'), kLongestParts, fits);
}

class PatternsDialog : public base::PlainDialog {
public:
    PatternsDialog() : PlainDialog(Resources(), IDD_PATTERNS) {}

private:
    void OnInit() override
    {
        Send(IDC_PATTERNS, CB_LIMITTEXT, kLongestTyped);
        const std::string stored = m_file.Text(kSection, kKey, kNoPatterns);
        if (stored == kNoPatterns)
            return;
        for (const std::string_view pattern : base::Split(stored, ',')) {
            if (!pattern.empty())
                Send(IDC_PATTERNS, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(m_patterns.emplace_back(pattern).c_str()));
        }
    }

    void OnCommand(int id, int) override
    {
        if (id == IDCANCEL)
            return End(TRUE);
        if (id != IDC_ADD && id != IDC_REMOVE)
            return;
        const std::string pattern(base::Trim(Text(IDC_PATTERNS)));
        id == IDC_ADD ? Add(pattern) : Remove(pattern);
        // The next one typed is to take its place. On a button, its letters would press others.
        Focus(IDC_PATTERNS);
        Send(IDC_PATTERNS, CB_SETEDITSEL, 0, MAKELPARAM(0, -1));
    }

    void Add(const std::string& pattern)
    {
        if (pattern.empty())
            return;
        if (!IsPattern(pattern))
            return Tell(IDS_BAD_PATTERN, MB_ICONINFORMATION);
        if (IndexOf(pattern) < m_patterns.size())
            return;
        Patterns changed = m_patterns;
        changed.insert(changed.begin(), pattern);
        if (Save(std::move(changed)))
            Send(IDC_PATTERNS, CB_INSERTSTRING, 0, reinterpret_cast<LPARAM>(pattern.c_str()));
    }

    void Remove(const std::string& pattern)
    {
        const size_t index = IndexOf(pattern);
        if (index == m_patterns.size())
            return;
        Patterns changed = m_patterns;
        changed.erase(changed.begin() + index);
        if (!Save(std::move(changed)))
            return;
        Send(IDC_PATTERNS, CB_DELETESTRING, index);
        // Enter would add it again.
        SetText(IDC_PATTERNS, "");
    }

    size_t IndexOf(std::string_view pattern) const
    {
        return std::ranges::find_if(m_patterns, std::bind_front(base::EqualsNoCase, pattern)) - m_patterns.begin();
    }

    bool Save(Patterns patterns)
    {
        if (!m_file.Write(kSection, kKey, base::Join(patterns, ","))) {
            Tell(IDS_PATTERNS_NOT_SAVED, MB_ICONERROR);
            return false;
        }
        m_patterns = std::move(patterns);
        return true;
    }

    void Tell(UINT text, UINT icon) const
    {
        MessageBoxA(Window(), shell::Text(text).c_str(), shell::Text(IDS_PATTERNS_CAPTION).c_str(), icon);
    }

    const base::ProfileFile m_file{"ORVEX.INI"};
    /// In the order of the file and of the list.
    Patterns m_patterns;
};

} // namespace

void EditPatterns(HWND owner)
{
    PatternsDialog().Run(owner);
}

} // namespace shell
