// A report file that is being written.
#pragma once

#include "platform/appfw/texts.h"

#include <cstdio>

namespace optimizer {

class TextFile {
public:
    /// Creates or empties the file. False when it cannot be opened.
    bool Create(const std::string& path)
    {
        m_file.Reset(std::fopen(path.c_str(), "wt"));
        return static_cast<bool>(m_file);
    }

    void Write(std::string_view text) { std::fwrite(text.data(), 1, text.size(), m_file.Get()); }
    void WriteLine(std::string_view text = "")
    {
        Write(text);
        Write("\n");
    }

    /// A text of the string table as a printf format.
    template <typename... Values>
    void Print(UINT text, const Values&... values)
    {
        Write(appfw::FormatText(text, values...));
    }

    /// False when the other file cannot be read.
    bool Append(const std::string& path);

    /// False when not everything has reached the file.
    bool Close()
    {
        const bool failed = std::ferror(m_file.Get());
        return std::fclose(m_file.Release()) == 0 && !failed;
    }

private:
    base::Handle<std::FILE*, std::fclose> m_file;
};

} // namespace optimizer
