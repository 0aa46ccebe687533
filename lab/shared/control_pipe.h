// How a test tells the lab server what to do: one message of zero-terminated words, answered by one message.
#pragma once

namespace lab {

constexpr char kControlPipe[] = "\\\\.\\pipe\\OrvexLab";
constexpr unsigned kLargestControlMessage = 4 << 20;

/// The first byte of an answer. The text of a failure says what went wrong.
constexpr char kCommandDone = '+';
constexpr char kCommandFailed = '-';

} // namespace lab
