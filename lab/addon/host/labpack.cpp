// usage: labpack FOLDER PROFILE [HOW DESTINATION NAME FILE]...
//
// Writes an add-on's diskettes below FOLDER. HOW is "plain" for a file beside the archive; "stored" or "deflated" for
// a member; "split" for a deflated member that goes on on the next diskette.
#include "installer/archive/native_file.h"
#include "lab/addon/packer/packer.h"

#include <cstdio>
#include <fstream>
#include <sstream>

namespace {

constexpr int kWordsPerFile = 4;

std::string Content(const std::string& path)
{
    const std::ifstream file(path, std::ios::binary);
    if (!file)
        throw std::runtime_error("cannot read " + path);
    std::ostringstream content;
    content << file.rdbuf();
    return content.str();
}

void Pack(const std::vector<std::string>& words)
{
    if (words.size() % kWordsPerFile != 2)
        throw std::runtime_error("expected FOLDER PROFILE [HOW DESTINATION NAME FILE]...");
    std::vector<lab::PackedFile> plainFiles;
    std::vector<lab::PackedFile> members;
    for (auto word = words.begin() + 2; word != words.end(); word += kWordsPerFile) {
        const std::string& how = word[0];
        if (how != "plain" && how != "stored" && how != "deflated" && how != "split")
            throw std::runtime_error("no way to pack is called " + how);
        (how == "plain" ? plainFiles : members)
            .push_back({.name = word[2],
                        .content = Content(word[3]),
                        .destination = static_cast<int16_t>(std::stoi(word[1])),
                        .method = how == "stored" ? installer::kMethodStored : installer::kMethodDeflated,
                        .volumes = how == "split" ? 2 : 1,
                        .modifyTime = installer::ReadFileStatus(word[3]).modifyTime});
    }
    lab::WriteDiskettes(words[0], Content(words[1]), plainFiles, members);
}

} // namespace

int main(int count, char** arguments)
{
    try {
        Pack({arguments + 1, arguments + count});
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "labpack: %s\n", failure.what());
        return 1;
    }
}
