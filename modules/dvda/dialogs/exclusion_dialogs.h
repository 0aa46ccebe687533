// The dialogs behind the New button of the Exclusions page.
#pragma once

#include "modules/dvda/dialogs/add_entries_dialog.h"

namespace dvda {

/// Composes a pattern from the parts of a name, or takes one of the two literal ones.
class CAddPatternsDlg : public CAddEntriesDlg {
protected:
    /// How many parts a pattern has, counted from the right.
    enum class Level {
        Literal,
        Organization,
        Group,
        Item,
    };

    CAddPatternsDlg(UINT templateId, UINT classList, UINT numbersRadio, UINT noSpacesRadio, size_t room);

    void OnInitDialog() override;
    /// Enables the edits of a level and empties the others. Every level but Literal clears the literal radio buttons.
    void SetLevel(Level level);
    void ClearParts() const;

private:
    std::optional<std::string> ComposedText() const override;
    UINT FirstField() const override;

    UINT m_numbersRadio;
    UINT m_noSpacesRadio;
};

class CAddExclusionsDlg : public CAddPatternsDlg {
public:
    explicit CAddExclusionsDlg(size_t room);

private:
    void OnInitDialog() override;
    void Reset() override;
    void ChooseLevel(Level level);
};

/// An exception is shaped after an exclusion, but keeps no link to it.
class CAddExceptionsDlg : public CAddPatternsDlg {
public:
    CAddExceptionsDlg(size_t room, std::vector<CDvdaPatternEntry> exclusions);

private:
    void OnInitDialog() override;
    void Reset() override;
    void ChooseExclusion();

    std::vector<CDvdaPatternEntry> m_exclusions;
    Level m_level = Level::Item;
};

} // namespace dvda
