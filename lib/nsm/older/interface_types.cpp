#include "lib/nsm/older/interface_types.h"

#include <algorithm>
#include <iterator>

namespace nsm {
namespace {

constexpr int16_t kLowestPseudoInterface = -15;
constexpr int16_t kInternalInterface = 26;

constexpr InterfaceType kUnknownType{0, "Unknown", 0};

constexpr InterfaceType kTypes[] = {
    {25, "Orvex IP", 0},
    {11, "HDLC", 4},
    {12, "Async dial-in", 4},
    {16, "X.25", 8},
    {52, "Gateway Protocol", 14},
    {74, "DaynaTalk LocalTalk", 0},
    {43, "Token Ring Bridge", 13},
    {1, "3Com EtherLink", 1},
    {31, "3Com EtherLink II", 1},
    {32, "3Com EtherLink/MC", 1},
    {2, "MICOM NI5010 Ethernet", 1},
    {3, "CMC Ethernet", 1},
    {4, "UB NIC Ethernet", 1},
    {5, "Omninet", 2},
    {7, "IBM PC Network", 6},
    {8, "ProNET-10 Token Ring", 3},
    {38, "ProNET-10/MC Token Ring", 3},
    {19, "ProNET-4 Token Ring", 9},
    {47, "ProNET 4/16 Token Ring", 9},
    {62, "ProNET P1990 4/16 Token Ring", 9},
    {88, "DCA IRMAtrac PC-AT Token Ring", 9},
    {89, "DCA IRMAtrac MCA Token Ring", 9},
    {83, "Olicom MCA 16/4 Token Ring", 9},
    {82, "Olicom ISA 16/4 Token Ring", 9},
    {84, "Olicom EISA 16/4 Token Ring", 9},
    {86, "Intel TokenExpress(tm) 16/4 MCA", 9},
    {85, "Intel TokenExpress(tm) 16/4 ISA", 9},
    {87, "Intel TokenExpress(tm) 16/4 EISA", 9},
    {81, "Intel EtherExpress ISA", 1},
    {63, "COMPAQ 16/4 Token Ring", 9},
    {53, "Madge 16/4 Token Ring", 9},
    {6, "ARCNET", 5},
    {39, "ARCNET/MC", 5},
    {13, "VistaLAN/PC", 10},
    {15, "IBM Token-Ring", 7},
    {40, "IBM Token-Ring/MC", 7},
    {33, "3Com TokenLink", 9},
    {20, "3Com EtherLink Plus", 1},
    {21, "NT LANSTAR PC", 11},
    {34, "NT LANSTAR MC", 11},
    {46, "NT LANSTAR TURBO", 11},
    {23, "MICOM NI5210 Ethernet", 1},
    {30, "MICOM NI5210S Starlan", 12},
    {41, "INTERLAN NI9210 Ethernet", 1},
    {57, "INTERLAN ES3210 EISA Ethernet", 1},
    {49, "DATACO x104/04 Ethernet", 1},
    {28, "WD 8003E Ethernet", 1},
    {27, "WD 8003S Starlan", 12},
    {29, "AT&T Starlan", 12},
    {37, "AT&T Starlan 10", 1},
    {36, "Intel PC586E Ethernet", 1},
    {48, "Novell NE1000/2000 Ethernet", 1},
    {75, "3Com EtherLink 16", 1},
    {72, "AT&T Starlan 10 EISA", 1},
    {68, "Cabletron Ethernet", 1},
    {55, "IBM Token Ring BM/MC", 7},
    {65, "Novell NE3200 Ethernet", 1},
    {76, "InterLan NI6510", 1},
    {66, "PureData PDI8023", 1},
    {67, "PureData PDI8023/MC", 1},
    {54, "IBM PS/2 Ethernet/A", 1},
    {56, "WD 8003E/A Ethernet", 1},
    {58, "BICC ISOLAN 4110-2", 1},
    {78, "BICC ISOLAN 4110-3", 1},
    {77, "ProNET-4/16 P189x Token Ring", 9},
    {100, "Promptus T1 Access Module", 0},
    {101, "Promptus E1 Access Module", 0},
    {102, "LAPD", 0},
    {300, "Streams-Based Generic", 15},
    {301, "Streams-Based Ethernet", 16},
    {302, "Streams-Based Token Ring", 17},
    {303, "Server-to-Server IP", 18},
    {304, "Streams-Based FDDI", 19},
    {91, "SCII ISDN B Channel", 0},
    {92, "NCR WaveLAN", 0},
    {106, "Extended Driver Ethernet", 14},
    {108, "Extended Driver FDDI", 14},
    {107, "Extended Driver Token Ring", 9},
};

} // namespace

const InterfaceType& DescribeType(int16_t type)
{
    const auto* found = std::ranges::find(kTypes, type, &InterfaceType::type);
    return found == std::end(kTypes) ? kUnknownType : *found;
}

bool IsSerialType(int16_t type)
{
    return type == kHdlcInterface || type == kDialInInterface || type == kX25Interface;
}

bool IsLanType(int16_t type)
{
    const bool pseudo = type >= kLowestPseudoInterface && type < 0;
    return !pseudo && !IsSerialType(type) && type != kInternalInterface && type != kServerToServerInterface;
}

} // namespace nsm
