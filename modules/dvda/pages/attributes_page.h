// The Attribute Collection page: which attributes the service collects, displays and indexes for each class of names.
#pragma once

#include "modules/dvda/pages/dvda_page.h"
#include "orvex/attribute_views.h"
#include "platform/appfw/tree_control.h"

namespace dvda {

class CDvdaAttributesPage : public CDvdaPage {
public:
    explicit CDvdaAttributesPage(CZelDVDADoc& document);
    ~CDvdaAttributesPage() override { VevEndDvSession(&m_session); }

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void Load() override;
    bool Store() override;

    appfw::CTreeCtrl Collections() const;
    NameClass ChosenClass() const;
    /// What the two edits say, if both hold numbers.
    std::optional<CollectedAttribute> TypedKey() const;
    void ShowNumbers(uint32_t vendor, uint32_t attribute, bool mayAdd);
    void ShowEntries();
    void ShowChanged(const CollectedAttribute& key);
    void EnableRowButtons() const;

    void ChooseClass();
    void ChooseCollection();
    void PickAttribute();
    void EditByNumber();
    void SelectEntry(bool selected);

    void Add();
    void Modify();
    void Remove();
    void WriteToFile();
    void ReadFromFile();

    /// The view file is opened with it.
    VEV_DV_SESS m_session{};
    AttributeCollection m_collection;
    /// Row for row what the two lists show.
    std::vector<VEV_AVD_ATTR> m_offered;
    std::vector<CollectedAttribute> m_shown;
    uint32_t m_vendor = 0;
    uint32_t m_attribute = 0;
};

} // namespace dvda
