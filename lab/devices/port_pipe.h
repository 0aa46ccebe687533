// The named pipes that carry the lab's local ports. A pipe breaks when either process ends, as a port's connection
// does.
#pragma once

#include "platform/base/nt_port.h"

#include <memory>
#include <string>

namespace lab {

/// One end of a connection. One thread may read while others write.
class PortPipe {
public:
    /// An end that waits for a client.
    static std::shared_ptr<PortPipe> Offer(const std::string& portName);
    /// Null when nobody serves that name.
    static std::shared_ptr<PortPipe> Dial(const std::string& portName);

    explicit PortPipe(base::FileHandle pipe);

    bool AwaitClient();
    bool Read(base::PortMessage& message);
    /// Also fails when the other end has left too many messages unread.
    bool Write(const base::PortMessage& message);
    /// Makes this end's waits fail, so that its holders let go of it. The other end still reads what was written.
    void HangUp();

private:
    template <typename Start>
    bool Complete(DWORD timeout, const Start& start);

    base::FileHandle m_pipe;
    base::KernelHandle m_hungUp;
};

} // namespace lab
