/*
 * Calls a late-bound notebook object by member number and checks what comes back: values,
 * references, text buffers, enumerations and errors. INotebook lists the names, CNotebook supplies
 * a table of handlers, and CDispatchDriver reaches them with plain C++ arguments. One shared
 * routine runs both directly and through a proxy in another apartment. The later tests turn to the
 * class factory, the unload check, the running object and registration.
 */
#include "platform/appfw/automation/dispatch_driver.h"
#include "platform/appfw/automation/server.h"
#include "platform/appfw/automation/variant_enumerator.h"
#include "tests/support/apartments.h"

#include <gmock/gmock.h>
#include <olectl.h>

namespace {

using namespace appfw;

// The order matters: the place of a name, counted from 1, is its member number in the constants
// below, so "Divide" in fourth place is kDivide = 4.
constexpr std::string_view kMembers[] = {"Title", "Length", "Line", "Divide", "Fill", "Fail"};
constexpr DispatchInterface INotebook{
    {0x5D0C1A10, 0x7B2E, 0x4F61, {0x9A, 1, 2, 3, 4, 5, 6, 7}}, kMembers, "Line", true};
constexpr AutomationClass kNotebookClass{
    "Lab.Notebook", {0x5D0C1A11, 0x7B2E, 0x4F61, {0x9A, 1, 2, 3, 4, 5, 6, 7}}, INotebook};

/// Counts to 20, and breaks at `breaksAt`.
class CCounter final : public CVariantEnumerator {
public:
    explicit CCounter(int32_t breaksAt, int32_t last = 0) : m_breaksAt(breaksAt), m_last(last) {}

private:
    std::optional<Variant> NextItem() override
    {
        // Tested before the count moves on, so a failed step keeps its position and fails again
        // when repeated. With breaksAt 8 the items 1 to 7 come out first. With 0 nothing breaks,
        // because the first item looked for is 1.
        if (m_last + 1 == m_breaksAt)
            throw COleException(E_ACCESSDENIED);
        return m_last < 20 ? std::optional<Variant>(++m_last) : std::nullopt;
    }
    void Rewind() override { m_last = 0; }
    ComPtr<IEnumVARIANT> Copy() const override { return MakeObject<CCounter>(m_breaksAt, m_last); }

    int32_t m_breaksAt;
    int32_t m_last;
};

class CNotebook final : public CAutomationObject {
    const DispatchTable& Members() const override
    {
        // Built at the first call and shared by all notebooks, which is why the handlers take the
        // object as a parameter instead of capturing it.
        static const DispatchTable kTable{
            INotebook,
            {
                Property("Title", &CNotebook::m_title,
                         [](CNotebook& self, const std::string& text) { self.m_title = text; }),
                Property("Length", [](CNotebook& self) -> int32_t { return self.m_title.size(); }),
                Property("Line", &CNotebook::Line, &CNotebook::SetLine),
                Method("Divide", &CNotebook::Divide),
                Method("Fill", [](CNotebook& self, TextBuffer buffer) { return buffer.Assign(self.m_title); }),
                Method("Fail", [](CNotebook&) { throw COleDispatchException(E_ABORT, "No paper."); }),
                Property("_NewEnum", [](CNotebook&) { return ComPtr<IUnknown>(MakeObject<CCounter>(0)); }),
            }};
        return kTable;
    }

    std::string Line(int16_t number) { return m_lines[number]; }
    void SetLine(int16_t number, const std::string& text) { m_lines[number] = text; }

    bool Divide(int32_t& number, int16_t divisor, int16_t& rest, bool& exact) const
    {
        // Must come before the division, which overwrites the dividend: 100002 by 10 gives rest 2,
        // and then number becomes 10000.
        rest = number % divisor;
        number /= divisor;
        return exact = rest == 0;
    }

    std::string m_title;
    std::map<int16_t, std::string> m_lines;
};

constexpr ServedClass kClasses[] = {Serve<CNotebook>(kNotebookClass)};
constexpr DISPID kTitle = 1, kLength = 2, kLine = 3, kDivide = 4, kFill = 5, kFail = 6;

HRESULT FailureOf(const std::function<void()>& call)
{
    return ComGuarded([&] {
        call();
        return S_OK;
    });
}

void UseEveryKindOfMember(const CDispatchDriver& notebook)
{
    notebook.Put(kTitle, "Caf\xE9 notes");
    EXPECT_EQ(notebook.Get<std::string>(kTitle), "Caf\xE9 notes");
    notebook.Put(kLine, int16_t{2}, "second");
    // Line is the default member, so DISPID_VALUE with an index reaches the text just put through
    // kLine.
    EXPECT_EQ(notebook.Get<std::string>(DISPID_VALUE, int16_t{2}), "second");

    int32_t number = 100'002;
    int16_t rest = -1;
    VARIANT_BOOL exact = VARIANT_FALSE;
    EXPECT_FALSE(notebook.Call<bool>(kDivide, &number, int16_t{10}, &rest, BoolReference{&exact}));
    EXPECT_EQ(std::tuple(number, rest, exact), std::tuple(10'000, 2, VARIANT_FALSE));
    // Goes on with the 10000 left by the first call, and the text "100" has to be converted to a
    // number. The cast shows that the result is 1 and not the -1 of VARIANT_TRUE.
    EXPECT_EQ(static_cast<int>(notebook.Call<bool>(kDivide, &number, "100", &rest, BoolReference{&exact})), 1);
    EXPECT_EQ(exact, VARIANT_TRUE);

    std::string text;
    // The title has ten characters and the buffer has room for four, so the text is cut and the
    // call answers false.
    EXPECT_FALSE(notebook.Call<bool>(kFill, OutText(text, 4)));
    EXPECT_EQ(text, "Caf\xE9");
    CBstrBuffer reused(64);
    EXPECT_TRUE(notebook.Call<bool>(kFill, reused));
    notebook.Put(kTitle, "Ink");
    EXPECT_TRUE(notebook.Call<bool>(kFill, reused));
    // The shorter title must leave nothing of the longer one behind: 3 letters and 61 zeros make
    // up the 64 of the buffer, although 100 bytes are asked for.
    EXPECT_EQ(reused.Bytes(100), "Ink" + std::string(61, '\0'));

    EXPECT_THAT([&] { notebook.Call<void>(kFail); }, testing::ThrowsMessage<COleDispatchException>("No paper."));
    const auto items = ItemsOf(*notebook.Get<ComPtr<IUnknown>>(DISPID_NEWENUM).As<IEnumVARIANT>());
    ASSERT_EQ(items.size(), 20u);
    EXPECT_EQ(ValueOf<int32_t>(items.back()), 20);
}

class Automation : public testing::Test {
protected:
    // Declared before the driver, so that it is entered first and left last, after the object has
    // been released.
    OleApartment apartment;
    CDispatchDriver notebook{MakeObject<CNotebook>()};
};

TEST_F(Automation, MembersAreCalledWithinAnApartment)
{
    UseEveryKindOfMember(notebook);
}

TEST_F(Automation, MembersAreCalledAcrossApartments)
{
    IStream* stream = nullptr;
    // An interface pointer belongs to its apartment, so it travels as a stream. The receiving call
    // also releases that stream, which can therefore be used once.
    ASSERT_EQ(CoMarshalInterThreadInterfaceInStream(IID_IDispatch, notebook.Dispatch().Get(), &stream), S_OK);
    test::InOtherApartment([stream] {
        ComPtr<IDispatch> proxy;
        ASSERT_EQ(CoGetInterfaceAndReleaseStream(stream, IID_IDispatch, proxy.ReceiveUntyped()), S_OK);
        UseEveryKindOfMember(CDispatchDriver(proxy));
    });
}

TEST_F(Automation, WrongCallsGiveTheStandardErrors)
{
    int32_t number = 1;
    int16_t small = 0;
    VARIANT_BOOL flag = 0;
    const BoolReference exact{&flag};
    EXPECT_EQ(FailureOf([&] { notebook.Call<void>(99); }), DISP_E_MEMBERNOTFOUND);
    EXPECT_EQ(FailureOf([&] { notebook.Call<void>(kDivide, &number); }), DISP_E_BADPARAMCOUNT);
    EXPECT_EQ(FailureOf([&] { notebook.Get<void>(kTitle, 1); }), DISP_E_BADPARAMCOUNT);
    // A text that is no number is a mismatch. The 70000 below is a number, but above the 32767
    // that an int16_t can hold, hence the different error.
    EXPECT_EQ(FailureOf([&] { notebook.Get<void>(kLine, "first"); }), DISP_E_TYPEMISMATCH);
    EXPECT_EQ(FailureOf([&] { notebook.Get<void>(kLine, 70'000); }), DISP_E_OVERFLOW);
    EXPECT_EQ(FailureOf([&] { notebook.Get<void>(kLine, static_cast<int16_t*>(nullptr)); }), DISP_E_TYPEMISMATCH);
    // A reference parameter takes neither a plain value, as here, nor a pointer to a number of
    // another width, as in the next call.
    EXPECT_EQ(FailureOf([&] { notebook.Call<void>(kDivide, number, 1, &small, exact); }), DISP_E_TYPEMISMATCH);
    EXPECT_EQ(FailureOf([&] { notebook.Call<void>(kDivide, &small, 1, &small, exact); }), DISP_E_TYPEMISMATCH);
    EXPECT_EQ(FailureOf([&] { notebook.Call<void>(kFill, "by value"); }), DISP_E_TYPEMISMATCH);
    EXPECT_EQ(FailureOf([&] { notebook.Call<void>(kFill, static_cast<BSTR*>(nullptr)); }), DISP_E_TYPEMISMATCH);
    EXPECT_EQ(FailureOf([&] { notebook.Put(kLength, 3); }), CTL_E_SETNOTSUPPORTED);

    notebook.Put(kTitle, "Ink");
    CBstrBuffer none(0);
    EXPECT_FALSE(notebook.Call<bool>(kFill, none));
    EXPECT_EQ(none.GetAnsi(), nullptr);
}

TEST_F(Automation, NamesAreFoundWithoutRegardToCase)
{
    const std::pair<std::wstring, DISPID> cases[] = {{L"Title", kTitle},
                                                     {L"dIVIDE", kDivide},
                                                     {L"_newenum", DISPID_NEWENUM},
                                                     {L"Titles", DISPID_UNKNOWN},
                                                     {L"", DISPID_UNKNOWN}};
    for (auto [name, expected] : cases) {
        wchar_t* names[] = {name.data()};
        DISPID id = 0;
        EXPECT_EQ(notebook.Dispatch()->GetIDsOfNames(IID_NULL, names, 1, 0, &id),
                  expected == DISPID_UNKNOWN ? DISP_E_UNKNOWNNAME : S_OK);
        EXPECT_EQ(id, expected);
    }
    EXPECT_THROW(DispatchTable(INotebook, {}), std::logic_error);
}

TEST_F(Automation, EnumeratorSkipsClonesAndReportsAFailureAfterItsItems)
{
    const ComPtr<IEnumVARIANT> counter = MakeObject<CCounter>(8);
    ComPtr<IEnumVARIANT> clone;
    EXPECT_EQ(counter->Skip(5), S_OK);
    ASSERT_EQ(counter->Clone(clone.Receive()), S_OK);

    Variant items[4];
    ULONG fetched = 0;
    // After five skipped items, 6 and 7 are left before the break at 8. They are handed over with
    // S_FALSE and the error waits for the next call, so no item is lost.
    EXPECT_EQ(counter->Next(4, items, &fetched), S_FALSE);
    EXPECT_EQ(fetched, 2u);
    EXPECT_EQ(counter->Next(4, items, &fetched), E_ACCESSDENIED);
    // The clone still stands at 5, whatever became of its source. The count may be null because
    // one item is asked for.
    EXPECT_EQ(clone->Next(1, items, nullptr), S_OK);
    EXPECT_EQ(ValueOf<int32_t>(items[0]), 6);

    EXPECT_EQ(counter->Reset(), S_OK);
    EXPECT_EQ(FailureOf([&] { ItemsOf(*counter); }), E_ACCESSDENIED);
}

TEST_F(Automation, ServerIsLockedWhileAnObjectOrALockIsHeld)
{
    // Releases the fixture's object first, since the unload check below expects that nothing is
    // alive.
    notebook = {};
    ComPtr<IClassFactory> factory;
    EXPECT_EQ(GetClassObject(kClasses, IID_NULL, IID_IClassFactory, factory.ReceiveUntyped()),
              CLASS_E_CLASSNOTAVAILABLE);
    EXPECT_EQ(CanUnloadNow(), S_OK);

    ASSERT_EQ(GetClassObject(kClasses, kNotebookClass.id, IID_IClassFactory, factory.ReceiveUntyped()), S_OK);
    ComPtr<IDispatch> object;
    EXPECT_EQ(factory->CreateInstance(nullptr, IID_IStream, object.ReceiveUntyped()), E_NOINTERFACE);
    EXPECT_EQ(factory->CreateInstance(nullptr, INotebook.id, object.ReceiveUntyped()), S_OK);
    factory.Reset();
    EXPECT_EQ(CanUnloadNow(), S_FALSE);
    object.Reset();
    EXPECT_EQ(CanUnloadNow(), S_OK);

    for (const BOOL lock : {TRUE, FALSE}) {
        // Each pass uses a new factory, so the lock has to outlive the factory that set it. The
        // second pass undoes the first.
        MakeClassFactory(kClasses[0])->LockServer(lock);
        EXPECT_EQ(CanUnloadNow(), lock ? S_FALSE : S_OK);
    }
}

TEST_F(Automation, ConnectorPrefersTheRunningObjectAndStaysEmptyWithoutAClass)
{
    const CConnector<kNotebookClass> unregistered;
    EXPECT_FALSE(unregistered.IsConnected());
    EXPECT_EQ(unregistered.Get<std::string>(kTitle), "");

    ASSERT_EQ(RegisterClasses(kClasses), S_OK);
    DWORD cookie = 0;
    notebook.Put(kTitle, "Running");
    // The table of running objects holds a strong reference until the cookie is revoked. The title
    // tells the cases apart, since a newly created notebook would have an empty one.
    ASSERT_EQ(RegisterActiveObject(notebook.Dispatch().Get(), kNotebookClass.id, ACTIVEOBJECT_STRONG, &cookie), S_OK);
    EXPECT_EQ(CConnector<kNotebookClass>().Get<std::string>(kTitle), "Running");
    RevokeActiveObject(cookie, nullptr);
}

TEST_F(Automation, RegistrationReportsAKeyThatCannotBeWritten)
{
    // The name of a registry key may have at most 255 characters, so one of 300 cannot be created.
    const std::string tooLong(300, 'x');
    const AutomationClass unwritable{tooLong.c_str(), INotebook.id, INotebook};
    const ServedClass classes[] = {Serve<CNotebook>(unwritable)};
    EXPECT_EQ(RegisterClasses(classes), SELFREG_E_CLASS);
}

} // namespace
