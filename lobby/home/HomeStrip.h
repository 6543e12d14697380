#pragma once

#include "platform/scene/Description.h"

namespace client {

struct HomeEntry;

/// A row with the entries of one kind of place at home, such as HomeShortcut. Hidden while it is empty.
class HomeStrip : public platform::Component {
public:
    /// `find` returns the entries to show now, in order.
    void Init(std::function<std::vector<const HomeEntry*>()> find);
    static void Describe(platform::Description& d);

private:
    /// Shows the visible entries. Each is created on first use, and kept.
    void Render();

    platform::Ref<platform::Node> Entries;
    std::function<std::vector<const HomeEntry*>()> findEntries;
    std::map<const HomeEntry*, platform::Ref<platform::Node>> createdEntries;
    std::vector<const HomeEntry*> shownEntries;
};

} // namespace client
