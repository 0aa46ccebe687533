#include "benchmarks/support/figures.h"

#include "lib/wire/rpc.h"

void bench::Measure(const lab::Lab& lab)
{
    const VEV_PORT port = lab.PortOf("S1", lab::kEchoPort);
    const auto call = [&](int times) {
        constexpr rpc::Procedure kEcho{{lab::kEcho.interfaceId}, lab::kEcho.procedure, 300_ticks};
        for (char answer[32]; times-- > 0;)
            Check(rpc::Call(port, kEcho, rpc::In("Admin@Sales@Acme"), rpc::Out(answer)), "the call");
    };

    BareDatagrams bare;
    const auto bareTrips = [&] {
        for (int i = 0; i < 10; ++i)
            bare.RoundTrip();
    };
    Report("rpc_vs_bare_datagram", Ratio([&] { call(10); }, bareTrips));

    const size_t handles = HandleCount();
    const size_t bytes = HeapBytes();
    call(20'000);
    Report("rpc_memory_growth", static_cast<double>(HeapBytes()) / bytes);
    Report("rpc_handle_growth", static_cast<double>(HandleCount()) - handles);
}
