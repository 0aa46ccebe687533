// ORXCMN treats some programs specially, by their names. Tests copy this one to those names.
// With an argument it loads that resource library, without one it asks whether it may load; 0 means success.
#include "orvex/client_common.h"

int main(int count, char** arguments)
{
    return count > 1 ? !LoadResourceLibrary(arguments[1]) : !VevIsLibraryLoadAllowed("PROBE");
}
