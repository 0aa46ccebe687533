// A document that has windows of its own inside the main frame, and is saved.
#pragma once

#include "platform/appfw/document.h"

#include <memory>

namespace appfw {

class MdiChild;
class MdiFrame;

/// What the windows of a kind of document are made from.
struct DocumentTemplate {
    /// Of their icon, and of the menu that the main frame has while one of them is active.
    UINT resourceId = 0;
    std::function<std::unique_ptr<MdiChild>()> makeWindow;
};

/// Its windows share it. It outlives the command that closes the last of them.
class MdiDocument : public CDocument {
public:
    /// Knows ID_FILE_CLOSE.
    MdiDocument();

    const std::string& Title() const { return m_title; }
    /// `pathName` is what the save question calls it.
    void SetNames(std::string pathName, std::string title);

    /// False, after a message, when it was not saved.
    virtual bool Save() = 0;
    /// Takes over what was typed into the views, before one of several windows closes. False keeps that open.
    virtual bool CommitViews() { return true; }
    /// Offers to save the changes. False when the user cancels or the saving fails.
    virtual bool SaveModified();
    /// Closes all its windows without a question.
    void Close();

protected:
    /// From the time that it has a window.
    MdiFrame& MainFrame() const { return *m_frame; }

private:
    friend class MdiFrame;

    MdiFrame* m_frame = nullptr;
    DocumentTemplate m_template;
    std::string m_pathName;
    std::string m_title;
};

} // namespace appfw
