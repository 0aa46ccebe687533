// The message boxes of every program in the workstation. One that no test answers fails the test with its text, and
// is dismissed.
#pragma once

#include "tests/support/background.h"

#include <string>

namespace test {

struct ShownMessage {
    std::string caption;
    std::string text;
};

/// Waits for a message box, presses one of its buttons and returns its text.
std::string AnswerMessageBox(int button = IDOK);
/// The same, with the caption.
ShownMessage AnswerCaptionedMessageBox(int button = IDOK);

/// Answers a message box that the test's own thread is about to show.
class ExpectedMessageBox {
public:
    explicit ExpectedMessageBox(int button = IDOK);

    /// Waits until it has been answered, and what it held up is done.
    const ShownMessage& Shown() const;
    const std::string& Text() const { return Shown().text; }

private:
    ShownMessage m_shown;
    Background m_answering;
};

bool IsMessageBox(HWND window);
/// How many there have been in this program's run.
int UnexpectedMessageBoxes();
/// Starts the watch; called by main.
void WatchForMessageBoxes();

} // namespace test
