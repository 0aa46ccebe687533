// The client's side of automation: calls by dispatch id, and the base of the typed wrappers.
#pragma once

#include "platform/appfw/automation/dispatch_interface.h"
#include "platform/appfw/automation/variant.h"

#include <array>
#include <vector>

namespace appfw {

/// Attaches to the running object of a class, or else creates one. Empty when neither can be done.
/// A library's object runs on the calling thread, so the library must let each of its objects have another thread.
ComPtr<IDispatch> Connect(const char* progId);

/// The items of a collection. Throws COleException when the enumerator fails.
std::vector<Variant> ItemsOf(IEnumVARIANT& enumerator);

/// Use a driver only on the thread that made it. Arguments are whatever a Variant can be made of; pointers and
/// buffers go by reference. Calls through an empty driver do nothing and return zero. A call that the object rejects
/// throws COleDispatchException, one that never reaches it COleException.
class CDispatchDriver {
public:
    CDispatchDriver() = default;
    explicit CDispatchDriver(ComPtr<IDispatch> object) : m_object(std::move(object)) {}

    bool IsConnected() const { return static_cast<bool>(m_object); }
    const ComPtr<IDispatch>& Dispatch() const { return m_object; }

    template <typename Result, typename... Argument>
    Result Call(DISPID id, Argument&&... arguments) const
    {
        return InvokeWith<Result>(id, DISPATCH_METHOD, arguments...);
    }

    template <typename Result, typename... Index>
    Result Get(DISPID id, Index... index) const
    {
        return InvokeWith<Result>(id, DISPATCH_PROPERTYGET, index...);
    }

    /// The value comes last, after any index.
    template <typename... Argument>
    void Put(DISPID id, const Argument&... arguments) const
    {
        InvokeWith<void>(id, DISPATCH_PROPERTYPUT, arguments...);
    }

private:
    template <typename Result, typename... Argument>
    Result InvokeWith(DISPID id, WORD flags, Argument&... arguments) const
    {
        if (!m_object)
            return Result();
        std::array<Variant, sizeof...(Argument)> packed{Variant(arguments)...};
        const Variant result = Invoke(id, flags, packed);
        if constexpr (!std::is_void_v<Result>)
            return ValueOf<Result>(result);
    }

    Variant Invoke(DISPID id, WORD flags, std::span<Variant> arguments) const;

    ComPtr<IDispatch> m_object;
};

/// An argument through which a member fills a std::string: `Call<bool>("ReadName", OutText(name, 64))`.
class OutText : public CBstrBuffer {
public:
    OutText(std::string& text, int capacity) : CBstrBuffer(capacity), m_text(text) {}
    ~OutText() { m_text = ToAnsi(); }

private:
    std::string& m_text;
};

/// A driver that connects to its class when it is made, and names members as the class's interface does.
template <const AutomationClass& kClass>
class CConnector : public CDispatchDriver {
public:
    CConnector() : CDispatchDriver(Connect(kClass.progId)) {}

protected:
    /// Looked up by the compiler: a name that the interface lacks does not compile.
    struct Member {
        consteval Member(const char* name) : id(kClass.dispatch.IdOf(name))
        {
            if (id == DISPID_UNKNOWN)
                throw "The interface has no member of this name";
        }

        DISPID id;
    };

    template <typename Result = bool, typename... Argument>
    Result Call(Member member, Argument&&... arguments) const
    {
        return CDispatchDriver::Call<Result>(member.id, arguments...);
    }

    bool GetBool(Member member) const { return Get<bool>(member.id); }
    int16_t GetShort(Member member) const { return Get<int16_t>(member.id); }
    int32_t GetLong(Member member) const { return Get<int32_t>(member.id); }

    template <typename... Index>
    std::string GetText(Member member, Index... index) const
    {
        return Get<std::string>(member.id, index...);
    }

    template <typename... Argument>
    void Put(Member member, const Argument&... arguments) const
    {
        CDispatchDriver::Put(member.id, arguments...);
    }
};

} // namespace appfw
