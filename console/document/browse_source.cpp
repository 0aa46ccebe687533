#include "console/document/browse_source.h"

#include "console/plugin/settings.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

namespace console {

BrowseSettings BrowseSettings::Load()
{
    const auto key = base::RegistryKey::Open(HKEY_CURRENT_USER, kSettingsKey);
    return {.useDvda = key.ReadDword(kUseDvdaValue).value_or(TRUE) != FALSE,
            .showDescription = key.ReadDword(kShowDescriptionValue).value_or(TRUE) != FALSE,
            .server = key.ReadString(kDvdaServerValue).value_or("")};
}

void BrowseSettings::Save() const
{
    const auto key = base::RegistryKey::Create(HKEY_CURRENT_USER, kSettingsKey);
    key.WriteDword(kUseDvdaValue, useDvda);
    key.WriteDword(kShowDescriptionValue, useDvda && showDescription);
    key.WriteString(kDvdaServerValue, useDvda ? server : "");
}

bool BrowseSettings::DiffersInSource(const BrowseSettings& other) const
{
    return useDvda != other.useDvda || (useDvda && server != other.server);
}

BrowseSource::BrowseSource()
{
    if (m_settings.server.empty())
        m_settings.server = CDvdaClient::FindProfileServer().server;
    if (!SetDvda(m_settings.server))
        m_settings.useDvda = false;
}

bool BrowseSource::SetDvda(const std::string& server)
{
    const bool suits =
        m_client->IsConnected() && (server.empty() || base::EqualsNoCase(server, m_client->ServerName()));
    return suits || m_client->Connect(server) == VEV_OK;
}

bool BrowseSource::Apply(BrowseSettings settings)
{
    const bool changes = settings.DiffersInSource(m_settings);
    m_settings = std::move(settings);
    if (!changes)
        return true;
    m_fallenBack = m_settings.useDvda && !SetDvda(m_settings.server);
    m_settings.useDvda &= !m_fallenBack;
    return !m_fallenBack;
}

void BrowseSource::FallBackToDirectory()
{
    m_settings.useDvda = false;
    m_settings.showDescription = false;
    m_fallenBack = true;
}

} // namespace console
