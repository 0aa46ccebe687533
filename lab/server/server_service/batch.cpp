/*
 * Writes lists of programs and services, one batch per call, each entry following the cursor and
 * count that StartBatch writes.
 */
#include "lab/server/server_service/batch.h"

namespace lab {

void SendPrograms(Call& call, const std::vector<Config>& programs)
{
    constexpr size_t kProgramsPerBatch = 10;
    constexpr uint16_t kEnabled = 1;
    for (const Config& program : StartBatch(call, programs, kProgramsPerBatch)) {
        call.out.Text(program["name"].Text()).Text(program["description"].Text()).U16(program["type"].Number());
        call.out.U16(program["flags"].Number(kEnabled)).Text(program["text"].Text());
    }
}

void SendServices(Call& call, const std::vector<std::pair<std::string, uint16_t>>& namesAndTypes)
{
    // Thirty services take three calls, with cursors 0, 14 and 28; the last sends two and returns
    // cursor 0.
    constexpr size_t kServicesPerBatch = 14;
    for (const auto& [name, type] : StartBatch(call, namesAndTypes, kServicesPerBatch))
        call.out.Text(name).U16(type);
}

} // namespace lab
