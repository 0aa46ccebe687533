// The drive from which a Windows 95 client gets the network's files.
#pragma once

namespace programs {

/// Whether this program was started from the drive of the network's files, which a logout takes from under it.
bool RunsFromNetworkFiles();

} // namespace programs
