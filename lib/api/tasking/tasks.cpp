#include "lib/api/tasking/tasker.h"

namespace api {

bool LeaveTasker()
{
    return false;
}

void ReenterTasker() {}

} // namespace api
