#pragma once

#include "orvex/mappings.h"
#include "platform/base/files.h"

#include <gtest/gtest.h>

namespace test {

/// The automation objects have statuses worded by the server behind drive Z:, which a login profile maps and
/// Lab::LogIn does not. Needs ORXAPI32.
inline void MapDriveZ()
{
    if (!base::FolderExists("Z:\\")) {
        ASSERT_EQ(VevSetDriveMapping(VEV_DRIVE_Z, "Orvex Files", ""), VEV_OK);
    }
}

} // namespace test
