/*
 * Loaded into 32-bit Wine when it runs under QEMU's user-mode emulator, on a kernel that cannot execute 32-bit
 * programs. Built without the 32-bit development files, so it declares what it uses of the C library.
 */
extern char** environ;
extern int unsetenv(const char* name);
extern int execve(const char* path, char* const* arguments, char* const* environment);
extern int strcmp(const char* left, const char* right);

/* The host's own programs, which Wine also starts, cannot load this library. */
__attribute__((constructor)) static void HideFromChildren(void)
{
    unsetenv("LD_PRELOAD");
}

/* Wine starts every Windows process by executing its loader, which must again run under the emulator. */
int execv(const char* path, char* const* arguments)
{
    return execve(strcmp(path, WINE_LOADER) == 0 ? EMULATED_LOADER : path, arguments, environ);
}

/*
 * The emulator leaves the processor's trap number out of a signal's context. Wine needs it to tell a stack that must
 * grow from a crash, so its handlers get the number filled in.
 */
enum {
    kSigIll = 4,
    kSigTrap = 5,
    kSigBus = 7,
    kSigFpe = 8,
    kSigSegv = 11,
    kSentByKernel = 0x80,
    kIntegerDivision = 1
};
enum {
    kTrapDivide = 0,
    kTrapBreakpoint = 3,
    kTrapOpcode = 6,
    kTrapProtection = 13,
    kTrapPage = 14,
    kTrapFloat = 16
};
enum {
    kCodeInInfo = 2,
    kTrapInContext = 17,
    kFirstFew = kSigSegv + 1
};

typedef void (*Handler)(int signal, int* info, int* context);
struct Action {
    Handler handler;
    unsigned long mask[32];
    int flags;
    void (*restorer)(void);
};
extern int __sigaction(int signal, const struct Action* action, struct Action* previous);

static Handler handlers[kFirstFew];

static int TrapOf(int signal, int code)
{
    switch (signal) {
    case kSigIll:
        return kTrapOpcode;
    case kSigTrap:
        return kTrapBreakpoint;
    case kSigFpe:
        return code == kIntegerDivision ? kTrapDivide : kTrapFloat;
    default:
        return code == kSentByKernel ? kTrapProtection : kTrapPage;
    }
}

static void FillInTrap(int signal, int* info, int* context)
{
    context[kTrapInContext] = TrapOf(signal, info[kCodeInInfo]);
    handlers[signal](signal, info, context);
}

int sigaction(int signal, const struct Action* action, struct Action* previous)
{
    const int isTrap =
        signal == kSigIll || signal == kSigTrap || signal == kSigBus || signal == kSigFpe || signal == kSigSegv;
    const unsigned long kLastSpecialHandler = 1;
    if (!isTrap || !action || (unsigned long)action->handler <= kLastSpecialHandler)
        return __sigaction(signal, action, previous);
    struct Action wrapped = *action;
    handlers[signal] = action->handler;
    wrapped.handler = FillInTrap;
    return __sigaction(signal, &wrapped, previous);
}
