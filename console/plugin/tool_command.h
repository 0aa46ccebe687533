// How the console and its modules start a companion program for one object.
#pragma once

#include "platform/base/process.h"

namespace console {

/// The attribute editor wants the switch and the name as one argument.
inline std::string ToolCommandLine(const std::string& path, const std::string& objectName)
{
    return '"' + path + "\" /n" + base::QuoteArgument(objectName);
}

} // namespace console
