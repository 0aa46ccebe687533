#include "automation/server/objects/server_enumeration.h"

#include "automation/interfaces/interfaces.h"
#include "automation/server/directory/name_walk.h"
#include "automation/server/directory/server_info.h"
#include "platform/appfw/automation/variant_enumerator.h"

namespace ole {
namespace {

using Self = CDvServerEnumeration;

/// Counting would take a whole listing, so Count only promises to be large enough.
constexpr int32_t kNominalCount = 100000;

class CDvServerEnumerator final : public appfw::CVariantEnumerator {
private:
    std::optional<appfw::Variant> NextItem() override
    {
        RequireSession();
        const auto name = m_walk.Next(m_session, [this] {
            return orvex::DirectoryListing::Names(m_session.Get(), GroupOfServer("*"), VEV_LEVEL_GROUP,
                                                  VEV_CLASS_GROUP);
        });
        if (name)
            return FirstPart(*name);
        if (m_walk.Failed())
            throw appfw::COleException(E_UNEXPECTED);
        return std::nullopt;
    }

    void Rewind() override { m_walk.Restart(); }

    appfw::ComPtr<IEnumVARIANT> Copy() const override
    {
        const auto copy = appfw::MakeObject<CDvServerEnumerator>();
        copy->RequireSession();
        copy->m_walk.TakePositionOf(m_walk);
        return copy;
    }

    void RequireSession()
    {
        if (const Status status = m_session.Ensure(1))
            throw appfw::COleException(MAKE_HRESULT(SEVERITY_ERROR, FACILITY_ITF, status));
    }

    CDirectorySession m_session;
    CNameWalk m_walk;
};

} // namespace

const appfw::DispatchTable& CDvServerEnumeration::Members() const
{
    static const appfw::DispatchTable kTable{
        IDvServerEnumeration,
        {
            appfw::Property("Count", [](Self&) { return kNominalCount; }),
            appfw::Property("Item", [](Self&, const VARIANT&) { return std::string(); }),
            appfw::Property(appfw::DispatchInterface::kNewEnum,
                            [](Self&) { return appfw::ComPtr<IUnknown>(appfw::MakeObject<CDvServerEnumerator>()); }),
        }};
    return kTable;
}

} // namespace ole
