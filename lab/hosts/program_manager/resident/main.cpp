// Program Manager for a whole session, so that one program finds the groups that another has made.
#include "lab/hosts/program_manager/program_manager.h"

#include <cstdio>

int main()
{
    const lab::ProgramManager manager;
    std::puts("ready");
    std::fflush(stdout);
    Sleep(INFINITE);
}
