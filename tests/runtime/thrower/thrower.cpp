#include <stdexcept>

namespace {

[[gnu::noinline]] void Throw()
{
    throw std::runtime_error("thrown");
}

} // namespace

extern "C" __declspec(dllexport) bool CatchesItsOwnException()
{
    try {
        Throw();
    } catch (const std::runtime_error&) {
        return true;
    }
    return false;
}
