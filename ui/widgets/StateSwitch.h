#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

/// The name of a state, and the objects that are shown in this state.
struct StateSwitchObjects {
    std::string Name;
    std::vector<platform::Ref<platform::Node>> Objects;
    static void Describe(platform::Description& d) {
        d.Bind<&StateSwitchObjects::Name>();
        d.Optional<&StateSwitchObjects::Objects>();
    }
};

/// Shows the objects of one named state, and hides those of all others.
class StateSwitch : public platform::Component {
public:
    static void Describe(platform::Description& d);

    const std::string& State() const { return state; }
    void SetState(const std::string& name);
    /// Like SetState, but fades objects that have an OpacityGroup. State() still returns the state that was set with
    /// SetState.
    platform::Task<void> SetStateFade(std::string name, platform::Seconds fadeDur);
    bool HasState(std::string_view name) const;

private:
    void OnFirstFrame() override;
    const StateSwitchObjects* FindState(std::string_view name) const;
    /// Calls `call(objects, isVisible)` to hide the objects of the other states, and to show those of the state
    /// `shown`.
    template <class F> void ForEachState(std::string_view shown, F call) const;

    std::vector<StateSwitchObjects> Objects;
    /// Must be true if an object belongs to several states. Otherwise, the object is visible only in the last of these
    /// states.
    bool setOnlyActive = false;
    std::string experimentName; // the player's variant of this experiment is the initial state
    std::string state;
    bool hasFaded = false;
};

/// Returns the name of the state for the player's variant of an experiment. Returns none if `experimentName` is empty.
std::optional<std::string> StateOfExperiment(const std::string& experimentName);

} // namespace client
