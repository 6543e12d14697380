#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

/// The objects that belong to one state.
struct StateSwitchObjects {
    std::string Name;
    std::vector<platform::Ref<platform::Node>> Objects;
    static void Describe(platform::Description& d) {
        d.Bind<&StateSwitchObjects::Name>();
        d.Optional<&StateSwitchObjects::Objects>();
    }
};

/// Shows the objects of one named state and hides those of all others. In layouts: `states="locked open"` on the
/// switch, `in="stateSwitch:locked"` on each object.
class StateSwitch : public platform::Component {
public:
    static void Describe(platform::Description& d);

    const std::string& State() const { return state; }
    void SetState(const std::string& name);
    /// Fades to the look of a state where an object has an opacity group; State() keeps its value.
    platform::Task<void> SetStateFade(std::string name, platform::Seconds fadeDur);
    bool HasState(std::string_view name) const;

private:
    void OnFirstFrame() override;
    const StateSwitchObjects* FirstOf(std::string_view name) const;
    /// Calls back for each state, with whether its objects are to show.
    template <class F> void ForEachState(std::string_view shown, F call) const;

    std::vector<StateSwitchObjects> Objects;
    /// An object of several states shows when it belongs to the one that is set; else the last state it belongs to
    /// decides.
    bool setOnlyActive = false;
    std::string experimentName; // its variant is the state at the start
    std::string state;
    bool hasFaded = false;
};

/// The variant that the player has of an experiment, as a switch names its states; none without an experiment.
std::optional<std::string> StateOfExperiment(const std::string& experimentName);

} // namespace client
