#pragma once

#include "installer/wizard/wizard_page.h"

namespace installer {

/// The page with this id, which knows the one that follows it.
std::unique_ptr<CWizardPage> MakePage(CInstallApp& app, PageId id);

} // namespace installer
