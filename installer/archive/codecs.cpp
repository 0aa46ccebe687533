#include "installer/archive/codecs.h"

#include "platform/base/scope_exit.h"

#include <zlib.h>

#include <algorithm>

namespace installer {
namespace {

int CheckStatus(int status)
{
    switch (status) {
    case Z_OK:
    case Z_STREAM_END:
        return status;
    case Z_ERRNO:
        throw CXFileException(CXFileException::kGeneric);
    case Z_STREAM_ERROR:
        throw CZLibException(CZLibException::kStreamError);
    case Z_DATA_ERROR:
        throw CZLibException(CZLibException::kDataError);
    case Z_MEM_ERROR:
        throw CXMemoryException();
    case Z_BUF_ERROR:
        throw CZLibException(CZLibException::kBufferError);
    default:
        throw CZLibException(CZLibException::kUnknown);
    }
}

std::span<uint8_t> AtMost(uint32_t count, std::span<uint8_t> buffer)
{
    return buffer.first(std::min<size_t>(count, buffer.size()));
}

/// Writes what the stream has put into its output buffer, and gives it the buffer anew.
void Drain(z_stream& stream, std::span<uint8_t> output, CVolumeFile& sink)
{
    sink.Write(output.first(output.size() - stream.avail_out));
    stream.next_out = output.data();
    stream.avail_out = output.size();
}

} // namespace

void CStoredCodec::Compress(CVolumeFile& source, CVolumeFile& sink)
{
    while (const size_t count = source.Read(m_buffer))
        sink.Write({m_buffer.data(), count});
}

void CStoredCodec::Expand(CVolumeFile& source, CVolumeFile& sink, uint32_t storedSize, uint32_t)
{
    while (storedSize > 0) {
        const std::span<uint8_t> block = AtMost(storedSize, m_buffer);
        source.ReadExactly(block);
        sink.Write(block);
        storedSize -= block.size();
    }
}

void CZLibCodec::Compress(CVolumeFile& source, CVolumeFile& sink)
{
    z_stream stream{.next_out = m_output.data(), .avail_out = static_cast<uInt>(m_output.size())};
    CheckStatus(deflateInit(&stream, Z_DEFAULT_COMPRESSION));
    const base::ScopeExit end([&] { deflateEnd(&stream); });

    bool exhausted = false;
    for (int status = Z_OK; status != Z_STREAM_END;) {
        if (stream.avail_in == 0 && !exhausted) {
            stream.next_in = m_input.data();
            stream.avail_in = source.Read(m_input);
            exhausted = stream.avail_in == 0;
        }
        status = CheckStatus(deflate(&stream, exhausted ? Z_FINISH : Z_NO_FLUSH));
        Drain(stream, m_output, sink);
    }
}

void CZLibCodec::Expand(CVolumeFile& source, CVolumeFile& sink, uint32_t storedSize, uint32_t fileSize)
{
    z_stream stream{.next_out = m_output.data(), .avail_out = static_cast<uInt>(m_output.size())};
    CheckStatus(inflateInit(&stream));
    const base::ScopeExit end([&] { inflateEnd(&stream); });

    // The stream's own total has 32 bits, and could wrap.
    uint64_t unpacked = 0;
    for (int status = Z_OK; status != Z_STREAM_END;) {
        if (stream.avail_in == 0) {
            stream.next_in = m_input.data();
            stream.avail_in = source.Read(AtMost(storedSize, m_input));
            storedSize -= stream.avail_in;
        }
        if (stream.avail_out == 0)
            Drain(stream, m_output, sink);

        const uInt room = stream.avail_out;
        status = inflate(&stream, Z_NO_FLUSH);
        unpacked += room - stream.avail_out;
        // A stream that has given the whole file may lack its trailer.
        if (status == Z_BUF_ERROR && unpacked == fileSize)
            break;
        CheckStatus(status);
        if (unpacked > fileSize || (status == Z_STREAM_END && unpacked < fileSize))
            throw CZLibException(CZLibException::kDataError);
    }
    Drain(stream, m_output, sink);
}

} // namespace installer
