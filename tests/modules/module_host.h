// Stands in for the console: loads an administration module and calls its exports. The test links appfw and
// appfw_automation with SHARED_RUNTIME.
#pragma once

#include "console/plugin/module_interface.h"
#include "platform/appfw/automation/com_ptr.h"
#include "platform/base/library.h"

#include <gtest/gtest.h>

#include <vector>

namespace test {

class ModuleHost {
public:
    explicit ModuleHost(const std::string& name) : m_library(LoadLibraryA(("C:\\Orvex\\" + name + ".dll").c_str()))
    {
        if (!m_library)
            throw std::runtime_error("cannot load " + name);
    }

    ~ModuleHost()
    {
        constexpr DWORD kPatience = 60'000;
        for (const auto& thread : m_threads)
            EXPECT_TRUE(thread->Stop(kPatience));
    }

    /// Calls ShowProperties or another Show export. Its thread is stopped with the host at the latest.
    appfw::MessageThread& Show(const char* entry, const char* name, int page = console::kDefaultPage)
    {
        return *m_threads.emplace_back(Export<decltype(ShowProperties)>(entry)(name, page)->shared_from_this());
    }

    /// Calls DeleteDirvaleItem or its like, on this thread.
    int Run(const char* entry, const char* name) const { return Export<decltype(DeleteDirvaleItem)>(entry)(name, 0); }

    template <typename Function>
    Function& Export(const char* entry) const
    {
        if (Function* function = base::FindExport<Function>(m_library.Get(), entry))
            return *function;
        throw std::runtime_error(std::string("the module lacks ") + entry);
    }

private:
    appfw::OleApartment m_apartment;
    base::Library m_library;
    std::vector<std::shared_ptr<appfw::MessageThread>> m_threads;
};

} // namespace test
