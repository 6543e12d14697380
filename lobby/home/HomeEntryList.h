#pragma once

#include "platform/scene/Description.h"

namespace client {

struct HomeEntry;

/// Shows all visible entries of one enumeration of places, such as HomeShortcut or EventsCard. Hidden while no entry is
/// visible.
class HomeEntryList : public platform::Component {
public:
    /// `find` returns the entries that are visible now, in their order.
    void Init(std::function<std::vector<const HomeEntry*>()> find);
    static void Describe(platform::Description& d);

private:
    /// Updates the row. The widget of an entry is created when it first becomes visible, and then kept.
    void Render();

    platform::Ref<platform::Node> Entries;
    std::function<std::vector<const HomeEntry*>()> findEntries;
    std::map<const HomeEntry*, platform::Ref<platform::Node>> createdEntries;
    std::vector<const HomeEntry*> shownEntries;
};

} // namespace client
