// The two ports at which the programs of this machine reach the service.
#pragma once

namespace workstation {

/// A port that cannot be opened is logged, and the service does without it.
void OpenLocalPorts();
/// May be called again.
void CloseLocalPorts();

/// Writes the error event for a port or socket that cannot be opened.
void LogFailure(const char* what, unsigned status);

} // namespace workstation
