#include "client/support/library/formatted_texts.h"

#include "orvex/client_support.h"
#include "platform/base/guarded.h"
#include "platform/base/library.h"
#include "platform/base/strings.h"

#include <cstdarg>
#include <cstring>

namespace {

using base::LoadText;

std::string Fill(const std::string& format, va_list arguments)
{
    constexpr size_t kLongestFormatterOutput = 1024;
    char text[kLongestFormatterOutput + 1] = "";
    wvsprintfA(text, format.c_str(), arguments);
    return text;
}

void FillPlaceholders(HWND window, va_list arguments)
{
    char format[256] = "";
    GetWindowTextA(window, format, sizeof format);
    base::Guarded([&] { SetWindowTextA(window, Fill(format, arguments).c_str()); });
}

std::string WithErrorCode(const std::string& text, DWORD errorCode)
{
    return text + "\r\n\r\n" + base::Format(" ERRORCODE: %ld", static_cast<long>(LOWORD(errorCode)));
}

/// `text` is a function, so that the memory that it needs is also taken under the guard.
int Show(HINSTANCE module, HWND owner, UINT captionId, UINT type, const auto& text)
{
    return base::Guarded(0,
                         [&] { return MessageBoxA(owner, text().c_str(), LoadText(module, captionId).c_str(), type); });
}

} // namespace

int WINAPI IDMessageBox(HINSTANCE module, HWND owner, UINT textId, UINT captionId, UINT type)
{
    return Show(module, owner, captionId, type, [&] { return LoadText(module, textId); });
}

int __cdecl IDMessageBoxf(HINSTANCE module, HWND owner, UINT formatId, UINT captionId, UINT type, ...)
{
    va_list arguments;
    va_start(arguments, type);
    const int answer =
        Show(module, owner, captionId, type, [&] { return Fill(LoadText(module, formatId), arguments); });
    va_end(arguments);
    return answer;
}

int __cdecl MessageBoxf(HWND owner, const char* format, const char* caption, UINT type, ...)
{
    va_list arguments;
    va_start(arguments, type);
    const int answer = base::Guarded(
        0, [&] { return MessageBoxA(owner, Fill(format ? format : "", arguments).c_str(), caption, type); });
    va_end(arguments);
    return answer;
}

int WINAPI IDErrorMessageBox(HINSTANCE module, HWND owner, DWORD errorCode, UINT textId, UINT captionId, UINT type)
{
    return Show(module, owner, captionId, type, [&] { return WithErrorCode(LoadText(module, textId), errorCode); });
}

int __cdecl IDErrorMessageBoxf(HINSTANCE module, HWND owner, DWORD errorCode, UINT formatId, UINT captionId, UINT type,
                               ...)
{
    va_list arguments;
    va_start(arguments, type);
    const int answer = Show(module, owner, captionId, type,
                            [&] { return WithErrorCode(Fill(LoadText(module, formatId), arguments), errorCode); });
    va_end(arguments);
    return answer;
}

int __cdecl LoadStringf(HINSTANCE module, UINT stringId, char* out, int outSize, ...)
{
    if (!out || outSize <= 0)
        return 0;
    va_list arguments;
    va_start(arguments, outSize);
    *out = '\0';
    base::Guarded([&] { base::CopyText(std::span(out, outSize), Fill(LoadText(module, stringId), arguments)); });
    va_end(arguments);
    return std::strlen(out);
}

void __cdecl SetDlgItemTextf(HWND dialog, int itemId, ...)
{
    va_list arguments;
    va_start(arguments, itemId);
    FillPlaceholders(GetDlgItem(dialog, itemId), arguments);
    va_end(arguments);
}

void support::FillWindowText(HWND window, ...)
{
    va_list arguments;
    va_start(arguments, window);
    FillPlaceholders(window, arguments);
    va_end(arguments);
}
