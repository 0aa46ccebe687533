/*
 * Registers a WinSock service in the directory, finds it by its short name and removes it again. On Windows NT a
 * program calls SetService and GetAddressByName; Wine's load no provider, so this one does that in their place.
 */
#include "client/providers/network/name_space/interface_nt.h"

#include <stdio.h>

static GUID serviceClass = {0x6f2d51c0, 0x3b1e, 0x4a77, {0x9c, 0x05, 0x1d, 0x42, 0x7e, 0x88, 0x30, 0xab}};

/* Finds the provider's library through the registry, loads it and asks its entry point for the
   name spaces. The library stays loaded, since the returned functions lie in it. */
static const NameSpaceFunctions* LoadProvider(void)
{
    char path[MAX_PATH];
    DWORD size = sizeof path;
    if (RegGetValueA(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Services\\Vev\\ServiceProvider", "ProviderPath",
                     RRF_RT_REG_SZ, NULL, path, &size) != ERROR_SUCCESS)
        return NULL;
    __typeof__(NPLoadNameSpaces)* load = (void*)GetProcAddress(LoadLibraryA(path), "NPLoadNameSpaces");
    static NameSpace spaces[4];
    DWORD version;
    /* The variable held the size of the path before, and now gives the room in the array, in
       bytes. */
    size = sizeof spaces;
    return load && load(&version, spaces, &size) > 0 ? spaces[0].functions : NULL;
}

/* Looks the name up by service class and prints the address bytes of the first result in
   hexadecimal. A failed lookup is only printed and does not end the program. */
static void Find(const NameSpaceFunctions* provider, const wchar_t* name)
{
    CSADDR_INFO found[2];
    DWORD size = sizeof found;
    if (provider->getAddressByName(&serviceClass, name, NULL, 0, found, &size, NULL, NULL) < 1) {
        printf("%ls: error %lu\n", name, GetLastError());
        return;
    }
    printf("%ls:", name);
    for (int i = 0; i < found->RemoteAddr.iSockaddrLength; ++i)
        printf(" %02X", ((const BYTE*)found->RemoteAddr.lpSockaddr)[i]);
    printf("\n");
}

int main(void)
{
    const NameSpaceFunctions* provider = LoadProvider();
    if (!provider) {
        fprintf(stderr, "find_service: the name-space provider is not installed\n");
        return 1;
    }
    /* The six bytes not listed are zero, and the full 16 are registered. */
    BYTE address[16] = {0, 0, 0x00, 0x20, 0x00, 0x01, 0x80, 0x01, 0x01, 0x90};
    SERVICE_ADDRESSES addresses = {1, {{VEV_SERVICE_ADDRESS_TYPE, 0, sizeof address, 0, address, NULL}}};
    /* Registration uses the full name, while the lookup below passes only its first part. */
    const SERVICE_INFOW service = {.lpServiceType = &serviceClass,
                                   .lpServiceName = L"App@Sales@Acme",
                                   .lpComment = L"Demo",
                                   .lpServiceAddress = &addresses};
    /* The order matters: the lookup after the first operation should print the address, and the
       one after the second an error, which shows that the service is gone. */
    const DWORD operations[] = {SERVICE_REGISTER, SERVICE_DEREGISTER};
    for (size_t i = 0; i < ARRAYSIZE(operations); ++i) {
        const DWORD error = provider->setService(operations[i], VEV_NAME_SPACE, 0, &service);
        if (error != ERROR_SUCCESS) {
            fprintf(stderr, "find_service: error %lu\n", error);
            return 1;
        }
        Find(provider, L"App");
    }
    return 0;
}
