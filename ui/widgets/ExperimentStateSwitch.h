#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Shows the nodes of one entry, and hides those of all others. This is the first entry whose `variant` is the player's
/// variant of the experiment `experimentName`. Players who are not in an experiment have variant 0.
class ExperimentStateSwitch : public platform::Component {
public:
    struct Entry {
        std::string experimentName;
        int variant = 0;
        std::vector<platform::Ref<platform::Node>> Objects;
        static void Describe(platform::Description& d) {
            d.Bind<&Entry::experimentName>();
            d.Optional<&Entry::variant, &Entry::Objects>();
        }
    };

    static void Describe(platform::Description& d) { d.Bind<&ExperimentStateSwitch::Objects>(); }
    void SetState();

private:
    void OnFirstFrame() override { SetState(); }

    std::vector<Entry> Objects;
};

} // namespace client
