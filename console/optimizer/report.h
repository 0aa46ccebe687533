// The files that tell the outcome of a run whose workers have ended. Failures are shown to the user.
#pragma once

#include "console/optimizer/worker.h"

namespace optimizer {

/// Writes the counters to summary.out in the temporary folder.
bool WriteSummary(const Run& run);

/// Joins the groups, the workers' findings and the summary.
bool WriteReport(const Run& run, const Workers& workers, const std::string& path);

/// Opens a report in the program that is associated with it, or else in the text editor.
void ViewReport(HWND owner, const std::string& path);

} // namespace optimizer
