// Moves values between a dialog's members and its controls, in either direction, from one description.
#pragma once

#include "platform/appfw/window.h"

#include <concepts>
#include <cstdint>
#include <limits>

namespace appfw {

/// The first control whose content is refused gets a message and the focus; the members after it stay as they were.
class DataExchange {
public:
    enum class Direction {
        ToControls,
        ToMembers,
    };

    DataExchange(CWnd& dialog, Direction direction, const Module& module);

    bool Reading() const { return m_direction == Direction::ToMembers; }
    bool Failed() const { return m_failed; }

    /// An edit, a static, or the text of a combo box. A limit also keeps the user from typing more.
    void Text(UINT id, std::string& text, size_t maxLength = 0);
    /// A disabled edit that holds no valid number leaves the member alone, since the user could not correct it.
    template <std::integral T>
    void Number(UINT id, T& number, std::type_identity_t<T> least = std::numeric_limits<T>::min(),
                std::type_identity_t<T> most = std::numeric_limits<T>::max())
    {
        number = static_cast<T>(ExchangeNumber(id, number, least, most));
    }
    void Check(UINT id, bool& checked);
    /// The position in `ids` of the chosen button; -1 is none. `choice` is an int, a bool or an enumeration.
    template <typename T>
    void Radio(std::initializer_list<UINT> ids, T& choice)
    {
        choice = static_cast<T>(ExchangeRadio(ids, static_cast<int>(choice)));
    }
    /// The chosen line of a list box or combo box; -1 is none.
    void Selection(UINT id, int& index);
    /// Attaches a member to its control.
    void Control(UINT id, CWnd& control);

    /// Refuses a control's content by a rule of the dialog's own. Does nothing while the controls are written.
    void Refuse(UINT id, const appfw::Text& reason);

private:
    int64_t ExchangeNumber(UINT id, int64_t number, int64_t least, int64_t most);
    int ExchangeRadio(std::initializer_list<UINT> ids, int choice);

    CWnd& m_dialog;
    Direction m_direction;
    const Module& m_module;
    bool m_failed = false;
};

} // namespace appfw
