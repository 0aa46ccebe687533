// The base of the dialogs that offer the attributes which the view file lists for the browsed object.
#pragma once

#include "client/support/library/dialogs/assistance_dialog.h"
#include "orvex/attribute_views.h"

namespace support {

struct NamedAttribute {
    VEV_ATTR_ID id{};
    std::string name;
};

class AttributeDialog : public AssistanceDialog {
public:
    explicit AttributeDialog(HWND browseList) : m_browseList(browseList) {}
    ~AttributeDialog() override;

protected:
    /// Fills IDC_COLLECTION and IDC_ATTRIBUTES. When it cannot, it says why, ends the dialog and returns false.
    bool OfferCollections();
    void OnCommand(int id, int notification) override;

    /// Tells the user when there is none.
    std::optional<NamedAttribute> RequireAttribute() const;
    std::optional<NamedAttribute> SelectedAttribute() const;
    /// Its numbers when the view file does not name it.
    std::string NameOf(const VEV_ATTR_ID& attribute) const;

    /// The name on which the browse dialog opened this one.
    std::string ObjectName() const;
    const ListControl& BrowseList() const { return m_browseList; }

private:
    bool ChooseFilter(const std::vector<Value>& typeAndSubtype);
    bool OfferAttributes();
    bool GiveUp(UINT reasonId) const;

    ListControl m_browseList;
    bool m_hasOpenFile = false;
    uint32_t m_filterIndex = 0;
    // In the order of their controls' lines
    std::vector<VEV_AVD_COLLECTION> m_collections;
    std::vector<VEV_AVD_ATTR> m_attributes;
};

} // namespace support
