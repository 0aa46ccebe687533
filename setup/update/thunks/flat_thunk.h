// The 32-bit half of a flat thunk of Windows 95. Its calls to the system go through the system-call seam.
#pragma once

#include "setup/update/thunks/partners.h"

#include <string>

namespace update {

class FlatThunk {
public:
    /// `tag` starts the thunk's messages. `table` must outlive the object.
    template <typename Table>
    FlatThunk(const char* tag, Table& table) : m_tag(tag), m_data{sizeof table, &table}
    {
    }

    /// Without its texts the library cannot go on: it shows `failure`, a format for the path, and ends the process.
    void LoadResources(const std::string& folder, const char* failure);
    /// Tells the user of a failure, and then frees the resources.
    bool Connect(std::string library16, std::string library32);
    /// Undoes both.
    void Detach();

    /// Calls a function of the table, which is null until the thunk is connected.
    template <typename Function, typename... Argument>
    static auto Call(Function* function, Argument... arguments)
    {
        using Result = decltype(function(arguments...));
        return function ? function(arguments...) : Result{};
    }

    static FileList Flatten(SegmentedPointer list);

private:
    bool Notify(DWORD reason);
    void FreeResources();

    const char* m_tag;
    ThunkData m_data;
    HMODULE m_resources = nullptr;
    std::string m_library16;
    std::string m_library32;
    bool m_isConnected = false;
};

} // namespace update
