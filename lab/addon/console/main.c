// Stands in for the Trevvo Console, to show that what was installed can run.
#include <windows.h>

int WINAPI WinMain(HINSTANCE instance, HINSTANCE previous, char* arguments, int show)
{
    (void)instance, (void)previous, (void)arguments, (void)show;
    MessageBoxA(NULL, "The sample console is installed and runs.", "Trevvo Console", MB_ICONINFORMATION);
    return 0;
}
