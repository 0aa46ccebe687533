// The ids of ORXAPIR's resources. Every translation of the library uses the same.
#pragma once
