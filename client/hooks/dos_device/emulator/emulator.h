// What the DOS emulator of Windows NT, NTVDM.EXE, offers to the libraries that it loads.
#pragma once

#include <windows.h>

#include <cstdint>

/// Gets the program segment of a DOS process.
using ProcessHook = void(WINAPI*)(uint16_t program);

extern "C" {

// The registers of the DOS code that has called out; only for the thread on which it did.
uint16_t WINAPI getAX();
uint16_t WINAPI getBX();
uint16_t WINAPI getCX();
uint16_t WINAPI getDX();
uint16_t WINAPI getSI();
uint16_t WINAPI getDI();
uint16_t WINAPI getDS();
uint16_t WINAPI getES();
uint16_t WINAPI getFS();
uint16_t WINAPI getGS();
/// Bit 0 is set in protected mode.
uint16_t WINAPI getMSW();
void WINAPI setAX(uint16_t value);
void WINAPI setBX(uint16_t value);
void WINAPI setCF(uint32_t carry);

/// `address` has the segment in its high word. Null when the bytes are not the emulator's.
void* WINAPI MGetVdmPointer(uint32_t address, uint32_t size, uint8_t protectedMode);

BOOL WINAPI VDDInstallUserHook(HANDLE library, ProcessHook created, ProcessHook ended, void* blocked, void* resumed);
BOOL WINAPI VDDDeInstallUserHook(HANDLE library);

/// Raises a hardware interrupt; `controller` is 0 for the master and 1 for the slave.
void WINAPI call_ica_hw_interrupt(int controller, uint8_t line, int count);
}
