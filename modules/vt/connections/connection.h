// The connections of a virtual-terminal service. Each is stored as one line of fields that end in colons:
//
//     Line3|alias:ed=description:te=VT100:sf=script:al=Ops@Org:dc=21|9600&1|0|8|N:du=555|2400&1,9600&2|0|8:
//
// The format has no escapes, so a value must not hold what would end it.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace vt {

// What a value must not hold
constexpr std::string_view kEndsField = ":";
/// Names, aliases, phone numbers and the X.29 details.
constexpr std::string_view kEndsPart = ":|";
constexpr std::string_view kEndsSpeed = ":|&,";

enum class Kind {
    Console = 1,
    Toolkit = 2,
    Serial = 3,
    X29 = 5,
};

enum class Terminal {
    Tty,
    Vt100,
    Vt52,
    Ibm3101,
};

class CVTConnection {
public:
    /// Any line is some connection: one without the marker of another kind is asynchronous.
    static std::unique_ptr<CVTConnection> Parse(std::string_view line);
    static std::unique_ptr<CVTConnection> Make(Kind kind);
    virtual ~CVTConnection() = default;

    virtual Kind GetKind() const = 0;
    /// A type that is not known counts as Tty.
    Terminal GetTerminalType() const;
    void SetTerminalType(Terminal terminal);

    /// Its line. While it is as it was parsed, that is the very line, with whatever else that held.
    std::string Format() const;

    std::string name;
    std::string alias;
    std::string description;
    std::string terminalType;
    std::string scriptFile;
    std::string accessList;

protected:
    virtual void ReadDetails([[maybe_unused]] std::string_view line) {}
    /// The fields before and after the access list.
    virtual std::string KindField() const { return {}; }
    virtual std::string LastFields() const { return {}; }

private:
    std::string Compose() const;

    std::string m_parsedLine;
    std::string m_composedAtParsing;
};

class CVTConsole : public CVTConnection {
public:
    Kind GetKind() const override { return Kind::Console; }

private:
    std::string KindField() const override { return "kon:"; }
};

/// A connection for developing on the server.
class CVTToolkit : public CVTConnection {
public:
    Kind GetKind() const override { return Kind::Toolkit; }

private:
    std::string KindField() const override { return "pty=:"; }
};

/// A line of a communications card, as two digits.
struct CardLine {
    char slot = '0';
    char line = '1';
};

class CVTX29 : public CVTConnection {
public:
    Kind GetKind() const override { return Kind::X29; }

    CardLine place;
    std::string dteAddress;
    std::string facilities;
    std::string callUserData;
    std::string padParameters;

private:
    void ReadDetails(std::string_view line) override;
    std::string KindField() const override;
};

/// Written as the digit of its position.
enum class Parity {
    Unknown = -1,
    None,
    Odd,
    Even,
};

struct Framing {
    /// A digit or a letter.
    char parity = 'N';
    char characterSize = '8';

    Parity GetParity() const;
};

struct LineSpeed {
    std::string speed;
    char stopBits = '1';
};

struct CVTDirect {
    CardLine place;
    LineSpeed rate{"9600"};
    Framing framing;
    /// 'Y' to disconnect when the carrier is lost.
    char carrier = 'N';
};

using CVTDialOutSetting = LineSpeed;

struct CVTDialOut {
    static constexpr size_t kMostSpeeds = 4;

    std::string phoneNumber;
    std::vector<CVTDialOutSetting> speeds;
    Framing framing;
};

using CVTDirectList = std::vector<CVTDirect>;
using CVTDialOutList = std::vector<CVTDialOut>;

class CVTSerial : public CVTConnection {
public:
    Kind GetKind() const override { return Kind::Serial; }

    CVTDirectList directLines;
    CVTDialOutList dialOuts;

private:
    void ReadDetails(std::string_view line) override;
    std::string LastFields() const override;
};

} // namespace vt
