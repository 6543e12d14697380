#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Shows nodes depending on the player's variants of experiments: those of the first entry whose variant matches.
/// Players who are not in an experiment have variant 0.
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
