// The views that show a value as text. Each is disabled for as long as its document has no value.
#pragma once

#include "attredit/documents/attribute_doc.h"
#include "platform/appfw/edit_view.h"

namespace attredit {

class CAttrTextView : public appfw::CEditView, public EditingView {
public:
    CAttrTextView();

    bool CommitEdits() override;

protected:
    virtual std::string TextOfValue() const = 0;
    /// Gives the edited text to the document, which may refuse it.
    virtual bool CommitText() = 0;
    void Refill();

    void OnInitialUpdate() override { OnViewUpdate(0, nullptr); }
    void OnViewUpdate(int code, const appfw::CObject* hint) override;

private:
    bool CommitIfEdited();
    void CatchUpWithOtherViews() const;
};

class CAttrStringView : public CAttrTextView {
    std::string TextOfValue() const override;
    bool CommitText() override;
};

/// A dump is shown with the caret after its last line.
class CAttrDumpView : public CAttrTextView {
    void OnViewUpdate(int code, const appfw::CObject* hint) override;
};

/// The dump of a raw value. Enter takes the edits over, as saving does, and the dump then shows their outcome.
class CAttrHexView : public CAttrDumpView {
public:
    CAttrHexView();

private:
    std::string TextOfValue() const override;
    bool CommitText() override;
};

/// The same bytes as characters, which cannot be edited.
class CAttrAsciiView : public CAttrDumpView {
    bool OnCreate() override;
    std::string TextOfValue() const override;
    bool CommitText() override { return true; }
};

} // namespace attredit
