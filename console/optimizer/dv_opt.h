// The directory optimizer, which audits and repairs the lists, nicknames, users and mail services of some groups.
#pragma once

#include <cstdint>
#include <string>

// A flag is 0 or 1.

struct GENCFGSTRUCT {
    int32_t Mode = 0; ///< 0: `Target` is a name pattern; 1: it is a server
    std::string Target;
    // Which kinds of object are examined.
    int32_t Lists = 0;
    int32_t Nicks = 0;
    int32_t Users = 0;
    int32_t Services = 0;
};

struct LISTCFGSTRUCT {
    int32_t Validate = 0;
    int32_t ShowMembers = 0;
    int32_t ReplaceNicks = 0; ///< replace a member that is a nickname by the name it stands for
    int32_t RemoveOld = 0;    ///< remove a member whose name is invalid
    int32_t ShowAll = 0;      ///< name every list in the report, even without findings
    int32_t Optimize = 0;
};

struct NICKCFGSTRUCT {
    int32_t Validate = 0;
    int32_t ShowReal = 0; ///< with `ShowAll`: report what each nickname leads to
    int32_t ShowAll = 0;
    int32_t CleanOrphaned = 0; ///< delete a nickname whose target does not exist
    int32_t ReplaceNested = 0; ///< point a nickname of a nickname at the final name
};

struct USERCFGSTRUCT {
    int32_t Validate = 0;
    int32_t Disabled = 0;  ///< report disabled accounts
    int32_t LastLogin = 0; ///< report users who have not logged in for `LoginDays`
    int32_t ShowLastLogin = 0;
    int32_t ShowLastPWChange = 0;
    int32_t ShowAll = 0;
    int32_t PWChange = 0; ///< report passwords older than `PWDays`
    int32_t PWDays = 0;
    int32_t LoginDays = 0;
    // The two limits on the server's clock; the run computes them for each group.
    int32_t PWCutoff = 0;
    int32_t LoginCutoff = 0;
};

struct SVCCFGSTRUCT {
    int32_t ValidateMailboxes = 0;
    int32_t CleanMailboxes = 0; ///< empty a mailbox whose owner's name is invalid
};

#ifdef BUILDING_DVOPT
#define DVOPT_API __declspec(dllexport)
#else
#define DVOPT_API
#endif

/// One run: name the target, choose the defaults, and call Go once. Only one object may exist at a time.
class DVOPT_API ClDvOpt {
public:
    ClDvOpt();
    ClDvOpt(const ClDvOpt&) = delete;
    ClDvOpt& operator=(const ClDvOpt&) = delete;
    ~ClDvOpt();

    /// The groups on a server, whose name may go on with "@Servers".
    void setServer(std::string server);
    /// An organization, a group or a whole name, each with wildcards or without.
    void setPattern(std::string pattern);

    /// Reports only. The installation's settings then override the defaults, but cannot turn a repair on.
    void setAuditDefaults();
    /// Also repairs.
    void setOptimizeDefaults();

    /// These four come after the defaults, which turn them all on.
    void setLists(int32_t examine);
    void setNicks(int32_t examine);
    void setUsers(int32_t examine);
    void setServices(int32_t examine);

    void SetGenCfg(GENCFGSTRUCT settings);
    /// Turns `ShowAll` off, whatever is passed.
    void SetListCfg(LISTCFGSTRUCT settings);
    void SetNickCfg(NICKCFGSTRUCT settings);
    void SetUserCfg(USERCFGSTRUCT settings);
    /// Leaves `CleanMailboxes` as it is.
    void SetSvcCfg(SVCCFGSTRUCT settings);

    /// Shows the progress and then the report; returns when the user closes the dialog.
    void Go();
};
