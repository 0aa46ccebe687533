// The window classes ORVEXLOGO and TOLTITLE, which any dialog of the process may name as controls.
#pragma once

namespace common {

void RegisterLogoClasses();

} // namespace common
