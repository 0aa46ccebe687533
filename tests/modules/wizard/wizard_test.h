// What the tests of both new-service wizards share.
#pragma once

#include "tests/modules/module_host.h"
#include "tests/modules/service/service_test.h"
#include "tests/support/window_driver.h"

namespace test {

constexpr lab::Target kAddService{7, 21};

/// A wizard's caption may be that of its current page.
class Wizard : public Window {
public:
    explicit Wizard(const char* firstPage) : Window(Await(firstPage)) {}

    void Next(int pages = 1) const { Repeat(kNextButton, pages); }
    void Back(int pages = 1) const { Repeat(kBackButton, pages); }

    /// What Next is refused with.
    std::string Refusal() const
    {
        Next();
        return AnswerMessageBox();
    }

private:
    void Repeat(UINT button, int times) const
    {
        while (times-- > 0)
            Click(button);
    }
};

class WizardTest : public ServiceTest {
protected:
    explicit WizardTest(const char* module) : host(module) {}

    Wizard Start(const char* firstPage, const char* container = "Sales@Acme")
    {
        host.Show("ShowWizard", container);
        return Wizard(firstPage);
    }

    static Texts FieldsOf(const char* service)
    {
        VEV_FIELD_LIST list{};
        EXPECT_EQ(VevGetSvcFields(OpenService(service).GetDvSession(), service, nullptr, nullptr, &list), VEV_OK);
        return {list.fields, list.fields + list.count};
    }

    ModuleHost host;
};

} // namespace test
