#pragma once

#include "client/shared/login_state.h"
#include "orvex/print.h"
#include "platform/base/strings.h"

namespace spooler {

/// One copy for the logged-in user, at once and without status messages. An empty banner text means no banner.
inline VEV_PRINT_JOB_INFO PlainJob(std::string_view banner, std::string_view paperFormat)
{
    constexpr uint32_t kDeleteSeconds = 120;
    VEV_PRINT_JOB_INFO job{.deleteSeconds = kDeleteSeconds, .copies = 1, .banner = !banner.empty()};
    base::CopyText(job.bannerText, banner);
    base::CopyText(job.paperFormat, paperFormat);
    base::CopyText(job.userName, client::LoggedInUser());
    return job;
}

} // namespace spooler
