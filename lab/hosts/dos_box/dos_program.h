// Plays a DOS program, with the resident parts of the client, in the emulator that the process has loaded.
#pragma once

#include "client/hooks/dos_device/sockets/records.h"
#include "lab/hosts/dos_box/machine.h"
#include "platform/base/library.h"
#include "platform/base/registry.h"

#include <cstring>
#include <stdexcept>

namespace lab {

class DosProgram {
public:
    /// Loads the registered library, as the emulator does, and starts a process with a segment of zeros.
    explicit DosProgram(uint16_t segment)
        : machine(*base::FindExport<decltype(LabMachine)>(GetModuleHandleA("ntvdm.exe"), "LabMachine")()),
          segment(segment), m_library(LoadRegisteredLibrary())
    {
        std::memset(&Near<char>(0), 0, 0x10000);
        machine.processCreated(segment);
    }
    DosProgram(const DosProgram&) = delete;
    ~DosProgram() { machine.processEnded(segment); }

    template <typename T>
    T& Near(uint16_t offset) const
    {
        return *reinterpret_cast<T*>(machine.memory + segment * 16 + offset);
    }
    const char* TextAt(uint16_t offset) const { return &Near<char>(offset); }
    dos::FarPointer Far(uint16_t offset) const { return dos::At(segment, offset); }

    /// Each returns the offset at which it has put its argument.
    uint16_t Put(std::string_view text) { return PutBytes(text.data(), text.size(), text.size() + 1); }
    uint16_t PutRecord(const auto& record) { return PutBytes(&record, sizeof record, sizeof record); }
    uint16_t Reserve(size_t size) { return PutBytes("", 0, size); }

    /// Segment registers that are left 0 are the program's. Returns the registers as the library leaves them.
    Registers Call(const char* entry, Registers registers) const
    {
        for (uint16_t* selector : {&registers.ds, &registers.es, &registers.fs})
            *selector = *selector ? *selector : segment;
        machine.registers = registers;
        base::FindExport<void WINAPI()>(m_library, entry)();
        return machine.registers;
    }

    /// A socket request of the long form, whose key is its record's address.
    uint16_t Socket(uint16_t opcode, uint16_t record = 0, uint16_t routineSegment = 0)
    {
        constexpr uint16_t kSocketCall = 1;
        const dos::RequestBlock block{opcode, record, 0, 0, routineSegment, Far(record)};
        return Call("ORXVTolInt", {.bx = PutRecord(block), .gs = kSocketCall}).ax;
    }

    struct OpenedSocket {
        uint16_t number;
        VEV_PORT address;
    };
    /// For a process that has registered.
    OpenedSocket OpenSocket()
    {
        const uint16_t number = Reserve(sizeof(uint16_t));
        const uint16_t address = Reserve(sizeof(VEV_PORT));
        const dos::OpenRecord record{number, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, address};
        if (const uint16_t result = Socket(VEV_OP_OPEN_SOCKET, PutRecord(record)))
            throw std::runtime_error("no socket: " + std::to_string(result));
        return {Near<uint16_t>(number), Near<VEV_PORT>(address)};
    }

    /// Each returns the offset of a record, for a socket that talks to itself.
    uint16_t PutSend(const OpenedSocket& socket, std::string_view text, uint16_t flags = 0)
    {
        return PutRecord(
            dos::SocketRecord{0, 0, socket.number, Put(text), uint16_t(text.size()), flags, socket.address});
    }
    uint16_t PutReceive(const OpenedSocket& socket, uint16_t flags = 0)
    {
        constexpr uint16_t kRoom = 32;
        constexpr uint16_t kTicks = 600;
        return PutRecord(dos::SocketRecord{0, 0, socket.number, Reserve(kRoom + 1), kRoom, flags, {}, kTicks});
    }
    const char* Received(uint16_t record) const { return TextAt(Near<dos::SocketRecord>(record).longFormBuffer); }

    Machine& machine;
    const uint16_t segment;

private:
    static HMODULE LoadRegisteredLibrary()
    {
        const auto paths =
            base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Control\\VirtualDeviceDrivers")
                .ReadStrings("VDD");
        const HMODULE library = paths && !paths->empty() ? LoadLibraryA(paths->back().c_str()) : nullptr;
        if (!library)
            throw std::runtime_error("the library for DOS programs cannot be loaded");
        return library;
    }

    uint16_t PutBytes(const void* bytes, size_t size, size_t room)
    {
        std::memcpy(&Near<char>(m_free), bytes, size);
        return std::exchange(m_free, m_free + room);
    }

    const HMODULE m_library;
    uint16_t m_free = 0x100;
};

} // namespace lab
