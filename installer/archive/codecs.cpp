/*
 * Moves an entry's data between two volume files, either unchanged or through zlib. Compress and
 * Expand bind the source and the sink for one call and run the derived class's Encode or Decode,
 * which reaches both files through ReadBlock and WriteBlock. Decoding is bounded by the stored
 * size, so it does not read into what follows the entry. Failures leave as exceptions, and the
 * scope guards then unbind the files and free the zlib state.
 */
#include "installer/archive/codecs.h"

#include "platform/base/scope_exit.h"

#include <zlib.h>

#include <algorithm>
#include <utility>

namespace installer {
namespace {

// Passes on only the two statuses that mean progress, so a caller needs to test for nothing but
// Z_STREAM_END. A request for a preset dictionary is not listed and ends as kUnknown.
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

/// What the stream has put into its output buffer, which it is given anew.
std::span<uint8_t> Drain(z_stream& stream, std::span<uint8_t> output)
{
    stream.next_out = output.data();
    return output.first(output.size() - std::exchange(stream.avail_out, output.size()));
}

} // namespace

auto CMultiFileCodec::Bind(CVolumeFile& source, CVolumeFile& sink)
{
    m_source = &source;
    m_sink = &sink;
    // A cancellation holds for one run: a mark left earlier is cleared here, while one made during
    // the run can still be read after the files are unbound.
    m_cancelled = false;
    return base::ScopeExit([this] { m_source = m_sink = nullptr; });
}

void CMultiFileCodec::Compress(CVolumeFile& source, CVolumeFile& sink)
{
    const auto bound = Bind(source, sink);
    Encode();
}

void CMultiFileCodec::Expand(CVolumeFile& source, CVolumeFile& sink, uint32_t storedSize, uint32_t fileSize)
{
    const auto bound = Bind(source, sink);
    Decode(storedSize, fileSize);
}

std::optional<uint8_t> CMultiFileCodec::ReadByte()
{
    uint8_t byte = 0;
    return ReadBlock({&byte, 1}) ? std::optional(byte) : std::nullopt;
}

void CStoredCodec::Encode()
{
    while (const size_t count = ReadBlock(m_buffer))
        WriteBlock({m_buffer.data(), count});
}

void CStoredCodec::Decode(uint32_t storedSize, uint32_t)
{
    while (storedSize > 0) {
        const std::span<uint8_t> block = AtMost(storedSize, m_buffer);
        if (ReadBlock(block) < block.size())
            throw CXFileException(CXFileException::kEndOfFile);
        WriteBlock(block);
        storedSize -= block.size();
    }
}

void CZLibCodec::Encode()
{
    z_stream stream{.next_out = m_output.data(), .avail_out = static_cast<uInt>(m_output.size())};
    CheckStatus(deflateInit(&stream, Z_DEFAULT_COMPRESSION));
    const base::ScopeExit end([&] { deflateEnd(&stream); });

    bool exhausted = false;
    for (int status = Z_OK; status != Z_STREAM_END;) {
        // Input is fetched only once the last block is used up. An empty read, not a short one,
        // marks the source's end; from then on Z_FINISH has deflate write out what it still holds,
        // over as many turns as that takes.
        if (stream.avail_in == 0 && !exhausted) {
            stream.next_in = m_input.data();
            stream.avail_in = ReadBlock(m_input);
            exhausted = stream.avail_in == 0;
        }
        status = CheckStatus(deflate(&stream, exhausted ? Z_FINISH : Z_NO_FLUSH));
        WriteBlock(Drain(stream, m_output));
    }
}

void CZLibCodec::Decode(uint32_t storedSize, uint32_t fileSize)
{
    z_stream stream{.next_out = m_output.data(), .avail_out = static_cast<uInt>(m_output.size())};
    CheckStatus(inflateInit(&stream));
    const base::ScopeExit end([&] { inflateEnd(&stream); });

    // The stream's own total has 32 bits, and could wrap.
    uint64_t unpacked = 0;
    for (int status = Z_OK; status != Z_STREAM_END;) {
        if (stream.avail_in == 0) {
            stream.next_in = m_input.data();
            // Capped by what is left of the entry: with 5000 stored bytes, full reads take 4096
            // and then 904.
            stream.avail_in = ReadBlock(AtMost(storedSize, m_input));
            storedSize -= stream.avail_in;
        }
        if (stream.avail_out == 0)
            WriteBlock(Drain(stream, m_output));

        const uInt room = stream.avail_out;
        status = inflate(&stream, Z_NO_FLUSH);
        unpacked += room - stream.avail_out;
        // A stream that has given the whole file may lack its trailer.
        if (status == Z_BUF_ERROR && unpacked == fileSize)
            break;
        CheckStatus(status);
        // Tested before the buffer is drained, so bytes beyond fileSize never reach the sink.
        if (unpacked > fileSize || (status == Z_STREAM_END && unpacked < fileSize))
            throw CZLibException(CZLibException::kDataError);
    }
    WriteBlock(Drain(stream, m_output));
}

} // namespace installer
