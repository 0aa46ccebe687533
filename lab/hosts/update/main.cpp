// usage: labupdate [INSTALLED OFFERED]
//
// Installs the staged Windows 95 client as the revision INSTALLED, and has both servers offer it as OFFERED.
#include "lab/control/lab.h"
#include "lab/hosts/update/partner.h"
#include "lab/shared/drives.h"
#include "platform/base/registry.h"

#include <cstdio>
#include <stdexcept>

namespace {

using base::JoinPath;

constexpr char kStagedClient[] = "C:\\Orvex95";
constexpr char kStagedTexts[] = "C:\\Orvex95\\Resource\\USA";

void Place(const std::string& folder, const std::string& name, const std::string& content)
{
    if (!base::CreateFolders(folder) || !base::WriteWholeFile(JoinPath(folder, name), content))
        throw std::runtime_error("cannot write " + JoinPath(folder, name));
}

/// Never a link: overwriting that would change the build. `tail` makes the file differ, and a program still runs.
void PlaceCopy(const std::string& from, const std::string& name, const std::string& to, const char* tail = "")
{
    const auto content = base::ReadWholeFile(JoinPath(from, name));
    if (!content)
        throw std::runtime_error("cannot read " + JoinPath(from, name));
    Place(to, name, *content + tail);
}

void PlaceAll(const std::string& from, const std::string& to, const char* tail = "")
{
    for (const update::ListedFile& file : update::FilesIn(from))
        PlaceCopy(from, file.name, to, tail);
}

void Offer(const std::string& server, uint32_t revision)
{
    const std::string folder = lab::VolumePath("Orvex Files@" + server + "@Servers", "WIN32\\USA\\PCINIT\\WINDOWS");
    PlaceAll(kStagedClient, folder);
    PlaceCopy("C:\\Lab", "REVTHUNK16.dll", folder);
    Place(folder, lab::kRevisionFile, base::Format("[Client]\r\nRevision=%u\r\n", revision));
    PlaceAll(kStagedTexts, JoinPath(folder, "messages"));
    Place(JoinPath(folder, "messages"), "REVUPRES16.DLL", "The stand-in for the 16-bit installer shows no texts.");
    lab::Lab().Command("revisions.offer", server, "USA", revision);
}

void Install(uint32_t revision)
{
    PlaceAll(kStagedClient, update::ClientFolder(), "older");
    DeleteFileA(lab::InClientFolder("REVTHUNK32.DLL").c_str());
    PlaceCopy(kStagedTexts, update::kResourceLibrary, base::SystemFolder());
    PlaceCopy(kStagedClient, "OLDREVRM32.dll", base::SystemFolder());
    PlaceCopy("C:\\Lab", "OLDREVRM16.dll", base::SystemFolder());
    base::RegistryKey::Create(HKEY_LOCAL_MACHINE, lab::kSettingsKey).WriteString("DestDir", update::ClientFolder());
    const auto product = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar");
    product.WriteDword("Version", revision);
    // Its texts stay where they are staged, and so must those of the setup library that the toolkit finds on the path.
    PlaceCopy("C:\\Orvex\\Resource\\USA", "ORXCLIR.dll", kStagedTexts);
    product.WriteString("Home", kStagedClient);
}

} // namespace

int main(int count, char** arguments)
{
    constexpr uint32_t kOlderRevision = 85550, kStagedRevision = 85650;
    try {
        for (const char* server : {"S1", "S2"})
            Offer(server, count > 2 ? std::stoul(arguments[2]) : kStagedRevision);
        Install(count > 2 ? std::stoul(arguments[1]) : kOlderRevision);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "labupdate: %s\n", failure.what());
        return 1;
    }
}
