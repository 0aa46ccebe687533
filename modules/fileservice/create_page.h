// The wizard's last page.
#pragma once

#include "modules/fileservice/document.h"
#include "modules/wizard/create_page.h"

namespace fileservice {

// Adds to the common last page what is special to file services: the share, and a start only where
// it is possible.
class CNewCreateAndStart : public wizard::CCreatePage {
public:
    explicit CNewCreateAndStart(CZelFSDoc& document);

private:
    void ListChoices() override;
    // A service on a Windows NT server is not started from here.
    bool CanBeStarted() override { return !m_files.GetIsANTServer(); }
    void OnCreated(bool start) override;
    void ListShare() const;

    // The document that the base class was given, kept under its own type for the calls about
    // shares.
    CZelFSDoc& m_files;
};

} // namespace fileservice
