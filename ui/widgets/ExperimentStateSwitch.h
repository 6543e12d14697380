#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Shows the nodes of the first entry that matches the player's experiment variant, and hides all others.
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
