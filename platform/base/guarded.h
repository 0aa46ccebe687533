// The edge of a library, where no exception may pass.
#pragma once

namespace base {

/// The result of `body`, or `failure` when it throws, which in practice means that memory has run out.
template <typename Result, typename Body>
Result Guarded(Result failure, const Body& body) noexcept
{
    try {
        return body();
    } catch (...) {
        return failure;
    }
}

/// The same for a call that has no way to report a failure.
template <typename Body>
void Guarded(const Body& body) noexcept
{
    try {
        body();
    } catch (...) {
    }
}

} // namespace base
