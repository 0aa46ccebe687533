#include "lib/nsm/message_file.h"

#include "platform/base/immortal.h"
#include "platform/base/sync.h"

#include <algorithm>
#include <cstdio>

namespace nsm {
namespace {

constexpr size_t kLineSize = 200;

/// The file that was used last stays open, because names are looked up in long runs.
struct OpenFile {
    base::CriticalSection lock;
    std::string path;
    base::Handle<FILE*, std::fclose> file;

    FILE* Rewound(const std::string& wanted)
    {
        if (file && path == wanted) {
            std::rewind(file.Get());
        } else {
            path = wanted;
            file.Reset(std::fopen(path.c_str(), "r"));
        }
        return file.Get();
    }
};

base::Immortal<OpenFile> g_open;

/// The name comes from the server, which must not be able to choose a file outside the folder.
bool StaysInFolder(std::string_view name)
{
    return name.find_first_of("/\\:") == name.npos && name.find("..") == name.npos;
}

/// The server's own path, from the root of the current drive.
std::string PathOf(const std::string& name)
{
    std::string path = base::Format("/disk1/TFS/ORVEXFiles/dos/usa/messages/%.16s", name.c_str());
    std::ranges::replace(path, '/', '\\');
    return path;
}

/// The text of what follows a line's key: a field, a comma, and the text in quotes.
std::optional<std::string_view> QuotedText(std::string_view fields)
{
    const size_t comma = fields.find(',');
    if (comma == fields.npos || !fields.substr(comma + 1).starts_with('"'))
        return std::nullopt;
    const std::string_view text = fields.substr(comma + 2);
    size_t end = 0;
    while (end < text.size() && text[end] != '\n' && (text[end] != '"' || (end > 0 && text[end - 1] == '\\')))
        ++end;
    return text.substr(0, end);
}

} // namespace

Lookup TranslateKey(std::string_view fileName, std::string& key, size_t limit)
{
    const std::string name(fileName.empty() ? "snm.txt" : fileName);
    if (!StaysInFolder(name))
        return Lookup::NoFile;

    const std::scoped_lock lock(g_open->lock);
    FILE* file = g_open->Rewound(PathOf(name));
    if (!file)
        return Lookup::NoFile;

    char buffer[kLineSize];
    while (std::fgets(buffer, sizeof buffer, file)) {
        const std::string_view line = buffer;
        const size_t comma = line.find(',');
        if (comma == line.npos || line.substr(0, comma) != key)
            continue;
        const auto text = QuotedText(line.substr(comma + 1));
        if (!text)
            break;
        key = text->substr(0, limit - 1);
        return Lookup::Found;
    }
    return Lookup::NoSuchKey;
}

std::string Wording::Translate(std::string_view name, size_t limit) const
{
    std::string text(name);
    if (locale.empty())
        TranslateKey(messageFile, text, limit);
    text.resize(std::min(text.size(), limit - 1));
    return text;
}

} // namespace nsm
