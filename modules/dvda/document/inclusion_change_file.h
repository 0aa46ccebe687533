// Turns a file of inclusion names into a change file, and sends that to the service.
#pragma once

#include "lib/wire/status.h"
#include "modules/dvda/formats/inclusion_names.h"
#include "orvex/dvda_changes.h"

namespace dvda {

class CInclusionChangeFile {
public:
    // The results besides 0 and the toolkit's statuses.
    static constexpr Status kBadLine = 1;
    static constexpr Status kNotOpened = 2;
    static constexpr Status kEmptyFile = 3;
    static constexpr Status kNoSession = 4;

    /// The session stays the caller's, and may be null.
    CInclusionChangeFile(VEV_DVDA_SESSION session, std::string path) : m_session(session), m_path(std::move(path)) {}

    /// Nothing is sent unless the whole file can be used.
    Status AddFromFile() { return Submit(Operation::Add); }
    Status ModifyFromFile() { return Submit(Operation::Modify); }
    Status DeleteFromFile() { return Submit(Operation::Delete); }

    /// After kBadLine; the first line is 1.
    size_t LineNumber() const { return m_line; }

private:
    enum class Operation {
        Modify = 2,
        Add = 3,
        Delete = 4,
    };

    Status Submit(Operation operation);
    Status WriteChangeFile(const char* path, const std::vector<Inclusion>& entries, Operation operation);
    bool PutEntry(VEV_DA_CNG_FILE& file, const Inclusion& entry, Operation operation);

    VEV_DVDA_SESSION m_session;
    std::string m_path;
    size_t m_line = 0;
};

} // namespace dvda
