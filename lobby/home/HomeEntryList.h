#pragma once

#include "platform/scene/Description.h"

namespace client {

struct HomeEntry;

/// Shows the entries that features have added to one part of the home screen, such as the shortcuts or the cards of the
/// events page. Hidden while no entry is visible.
class HomeEntryList : public platform::Component {
public:
    /// `find` returns the entries that are visible now, in their order.
    void Init(std::function<std::vector<const HomeEntry*>()> find);
    static void Describe(platform::Description& d);

private:
    /// Updates the list. The widget of an entry is created when it first becomes visible, and then kept.
    void Render();

    platform::Ref<platform::Node> Entries;
    std::function<std::vector<const HomeEntry*>()> findEntries;
    std::map<const HomeEntry*, platform::Ref<platform::Node>> createdEntries;
    std::vector<const HomeEntry*> shownEntries;
};

} // namespace client
