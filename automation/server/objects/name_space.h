// Dirvale.NameSpace: converts a name between character sets, looks it up, and takes it apart.
#pragma once

#include "automation/server/objects/dirvale_class.h"

namespace ole {

class CDirvaleNameSpace final : public CDirvaleClass {
private:
    struct Spellings {
        std::string ascii;
        std::string latin1;
        std::string pc;
        std::string macintosh;
    };

    const DispatchTable& Members() const override;

    Status SetPlainName(const std::string& name);
    Status SetLatin1Name(const std::string& name);
    Status SetPcName(const std::string& name);
    Status LookUp(Spellings spellings);

    Status SetBreakName(const std::string& name);
    Status SetPart(std::string NameParts::*part, const std::string& text, size_t size, Status tooLong);

    Spellings m_spellings;
    std::string m_breakName;
};

} // namespace ole
