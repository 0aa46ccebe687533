/*
 * Gives the group module's tests a shared fixture that names ZELGROUP to its base and opens a
 * group's property sheet by name.
 */
#pragma once

#include "modules/group/resource.h"
#include "tests/modules/object_module_test.h"

namespace test {

constexpr char kSales[] = "Sales@Acme";

class GroupModule : public ObjectModuleTest {
protected:
    GroupModule() : ObjectModuleTest("ZELGROUP") {}

    Window OpenSheet(const char* name, int page = console::kDefaultPage)
    {
        host.Show("ShowProperties", name, page);
        return Window::Await(std::string("Group Properties of ") + name);
    }
};

} // namespace test
