// A benchmark program defines Measure and reports ratios, which say more about the code than about the machine.
#pragma once

#include "lab/control/lab.h"
#include "platform/base/socket_handle.h"

#include <functional>

namespace bench {

/// Runs with the sample network and the administrator logged in. An exception fails the benchmark.
void Measure(const lab::Lab& lab);

void Report(const char* name, double value);

/// Throws unless the status is 0.
void Check(uint32_t status, const char* what);

double Seconds(const std::function<void()>& work);

/// The median, over the rounds, of the time of `work` divided by that of `baseline`. They take turns, after a warm-up.
double Ratio(const std::function<void()>& work, const std::function<void()>& baseline, int rounds = 201);

size_t HandleCount();
/// The bytes allocated on this process's heaps.
size_t HeapBytes();

/// The baseline of remote calls: UDP to another Windows process, which answers with four bytes.
class BareDatagrams {
public:
    BareDatagrams();
    ~BareDatagrams();

    void RoundTrip(size_t size = 32);

private:
    base::SocketHandle m_socket;
    base::KernelHandle m_peer;
    sockaddr_in m_peerAddress{};
    std::vector<char> m_buffer;
};

} // namespace bench
