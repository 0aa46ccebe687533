// How the dialogs talk to a DVDALISTBOX: by its messages alone, so that it may be a host's.
#pragma once

#include "client/support/library/list_box/page.h"
#include "client/support/library/list_box/query.h"
#include "client/support/library/list_box/requests.h"
#include "orvex/dvda_dialogs.h"

namespace support {

class ListControl {
public:
    explicit ListControl(HWND window) : m_window(window) {}

    HWND Window() const { return m_window; }
    bool HasFocus() const { return GetFocus() == m_window; }
    int Mode() const { return Send(DLM_GETMODE); }
    VEV_STATUS Status() const { return Send(DLM_GETSTATUS); }
    Scope CurrentScope() const;
    std::optional<Entry> Caret() const;
    std::optional<Query> CurrentQuery() const;
    std::string Prefix() const;

    void SetSession(VEV_DVDA_SESSION session) const { Send(DLM_SETSESSION, reinterpret_cast<WPARAM>(session)); }
    void SetMode(int mode) const { Send(DLM_SETMODE, mode); }
    void SetCategory(int category) const { Send(DLM_SETCATEGORY, category); }
    void SetQuery(const Query& query) const { Send(DLM_SETQUERY, 0, query.Record().data()); }
    void SetReturned(const VEV_DVDA_ATTR_LIST& returned) const { Send(DLM_SETRETURNED, 0, &returned); }
    void SetPrefix(const std::string& prefix) const { Send(DLM_SETPREFIX, 0, prefix.c_str()); }
    void Activate() const { Send(DLM_SETACTIVE, TRUE); }

private:
    LRESULT Send(UINT message, WPARAM wParam = 0, const void* data = nullptr) const;
    /// Empty when the list has no such record.
    std::vector<char> ReadRecord(UINT sizeMessage, UINT readMessage) const;

    HWND m_window;
};

} // namespace support
