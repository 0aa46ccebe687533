// The directory's first content, from the network file, and the commands with which tests read and enlarge it.
#include "lab/server/directory/directory.h"
#include "orvex/rpc.h"
#include "platform/base/strings.h"

#include <stdexcept>

namespace lab {
namespace {

/// The flags of a list that takes every kind of name, but only from its administrators.
constexpr uint32_t kClosedList = 0x43C;

AttributeId ParseAttributeId(const std::string& text)
{
    const auto numbers = base::Split(text, ':');
    return {ToNumber(std::string(numbers.at(0))), ToNumber(std::string(numbers.at(1)))};
}

DirectoryObject Describe(const std::string& name, uint16_t objectClass, const Config& entry)
{
    const std::string description = Latin1ToPc(entry["description"].Text());
    DirectoryObject object =
        objectClass == VEV_CLASS_USER
            ? DirectoryObject::NewUser(name, description)
            : DirectoryObject{.name = name, .objectClass = objectClass, .description = description};
    object.subtype = entry["type"].Number();
    object.password = Latin1ToPc(entry["password"].Text());
    object.server = entry["server"].Text();
    object.members = entry["members"].Texts();
    object.account.loginDisabled = entry["disabled"].Flag();
    if (entry["target"]) {
        object.target = entry["target"].Text();
        object.subtype = HashName(object.target);
    }
    if (objectClass == VEV_CLASS_LIST)
        object.attributes[kListFlagsAttribute] = Attribute::OfInteger(kClosedList);
    if (entry["profile"])
        object.attributes[kProfileAttribute] =
            Attribute::OfText(base::Join(entry["profile"].Texts(), "\n") + "\n", VEV_ATTR_BINARY);
    for (const auto& [id, lines] : entry["configuration"].Members())
        object.attributes[ParseAttributeId(id)] =
            Attribute::OfText(base::Join(lines.Texts(), "\n") + "\n", VEV_ATTR_BINARY);
    for (const auto& [id, text] : entry["attributes"].Members())
        object.attributes[ParseAttributeId(id)] = Attribute::OfText(text.Text());
    for (auto& [id, attribute] : object.attributes)
        attribute.created = attribute.modified = attribute.accessed = DirectoryTime();
    return object;
}

void AddOrThrow(Directory& directory, const DirectoryObject& object)
{
    if (const VEV_STATUS status = directory.Add(object))
        throw std::invalid_argument(base::Format("cannot add %s: status %u", object.name.c_str(), status));
}

void LoadGroup(Directory& directory, Network& network, const std::string& group, const Config& content)
{
    constexpr std::pair<const char*, uint16_t> kSections[] = {{"users", VEV_CLASS_USER},
                                                              {"services", VEV_CLASS_SERVICE},
                                                              {"lists", VEV_CLASS_LIST},
                                                              {"nicknames", VEV_CLASS_NICKNAME}};
    AddOrThrow(directory, Describe(group, VEV_CLASS_GROUP, content));
    for (const auto& [section, objectClass] : kSections) {
        for (const auto& [item, entry] : content[section].Members()) {
            DirectoryObject object = Describe(item + '@' + group, objectClass, entry);
            if (entry["port"])
                object.rpcPort = network.ServerNamed(object.server).AddressOf(entry["port"].Number()).Record();
            AddOrThrow(directory, object);
        }
    }
}

/// It runs nothing but the directory, and is anybody's to administer.
void AddServer(Directory& directory, Network& network, const std::string& name)
{
    const Server& server = network.AddServer(name);
    network.OpenPort(server, VEV_SERVICE_DIRECTORY);
    AddOrThrow(directory, {.name = ServerGroup(name), .objectClass = VEV_CLASS_GROUP, .server = name});
    AddOrThrow(directory, {.name = "DV@" + ServerGroup(name),
                           .objectClass = VEV_CLASS_SERVICE,
                           .server = name,
                           .rpcPort = server.AddressOf(VEV_SERVICE_DIRECTORY).Record()});
}

} // namespace

Directory::Directory(Network& network)
{
    for (const auto& [group, content] : network.Section("directory").Members())
        LoadGroup(*this, network, group, content);

    network.OnCommand("directory.password", [this](const auto& words) {
        const DirectoryObject* object = Resolve(words.at(0));
        return object ? PcToLatin1(object->password) : throw std::invalid_argument("no such object: " + words[0]);
    });
    // The group and everything in it, a line each, without times.
    network.OnCommand("directory.contents", [this](const auto& words) {
        std::string contents;
        for (const auto& [key, object] : m_objects) {
            if (SameName(object.name, words.at(0)) || SameName(ParentOf(object.name), words[0]))
                contents += object.Contents() + '\n';
        }
        return contents;
    });
    // The words are a name and a type: adds a service that no server runs.
    network.OnCommand("directory.add-service", [this](const auto& words) {
        DirectoryObject service{.name = words.at(0), .objectClass = VEV_CLASS_SERVICE};
        service.subtype = ToNumber(words.at(1));
        AddOrThrow(*this, service);
        return "";
    });
    // The words are a group and a number: adds User00001 and so on.
    network.OnCommand("directory.add-users", [this](const auto& words) {
        for (uint32_t number = ToNumber(words.at(1)); number > 0; --number) {
            const std::string name = base::Format("User%05u@%s", number, words[0].c_str());
            AddOrThrow(*this, DirectoryObject::NewUser(name, base::Format("Generated user %u", number)));
        }
        return "";
    });
    // The words are a name and a pattern: adds a list of the users that match.
    network.OnCommand("directory.add-list", [this](const auto& words) {
        DirectoryObject list{.name = words.at(0), .objectClass = VEV_CLASS_LIST};
        for (const auto& [key, object] : m_objects) {
            if (object.objectClass == VEV_CLASS_USER && MatchesPattern(words.at(1), object.name))
                list.members.push_back(object.name);
        }
        AddOrThrow(*this, list);
        return "";
    });
    network.OnCommand("directory.add-server", [this, &network](const auto& words) {
        AddServer(*this, network, words.at(0));
        return "";
    });
}

} // namespace lab
