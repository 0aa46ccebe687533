// The texts of a service's sheet. A module that links it must keep clear of these ids.
#pragma once

#define IDS_PROPERTIES_OF 1
#define IDS_NOT_LOCATED 80
