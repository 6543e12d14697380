#include "ui/widgets/StateSwitch.h"

#include "platform/motion/Move.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

namespace {

void SetActive(const StateSwitchObjects& stateObjects, bool visible) {
    for (const auto& object : stateObjects.Objects)
        if (object) object->SetActive(visible);
}

/// Resets the opacity after an earlier fade, so that the objects are visible when they are active.
void EndFade(const StateSwitchObjects& stateObjects) {
    for (const auto& object : stateObjects.Objects)
        if (auto* group = object ? object->Get<platform::OpacityGroup>() : nullptr) {
            platform::StopTweens(*group);
            group->opacity = 1;
            group->interactable = group->blocksTouches = true;
        }
}

/// Fades a state's objects in or out. Objects without an OpacityGroup appear or disappear at once. Returns whether any
/// object fades.
bool Fade(const StateSwitchObjects& stateObjects, bool visible, platform::Seconds fadeDur) {
    bool isFading = false;
    for (const auto& object : stateObjects.Objects) {
        if (!object) continue;
        auto* group = object->Get<platform::OpacityGroup>();
        object->SetActive(visible || group);
        if (!group) continue;
        group->interactable = group->blocksTouches = visible;
        platform::StopTweens(*group);
        platform::FadeTo(*group, visible ? 1 : 0, {fadeDur, platform::Ease::OutCubic});
        isFading |= fadeDur.count() > 0;
    }
    return isFading;
}

} // namespace

void StateSwitch::Describe(platform::Description& d) {
    d.Bind<&StateSwitch::Objects>();
    d.Optional<&StateSwitch::setOnlyActive, &StateSwitch::experimentName>();
}

const StateSwitchObjects* StateSwitch::FindState(std::string_view name) const {
    const auto entry = std::ranges::find(Objects, name, &StateSwitchObjects::Name);
    return entry == Objects.end() ? nullptr : &*entry;
}

bool StateSwitch::HasState(std::string_view name) const { return FindState(name); }

template <class F> void StateSwitch::ForEachState(std::string_view shown, F call) const {
    for (const auto& stateObjects : Objects) call(stateObjects, !setOnlyActive && stateObjects.Name == shown);
    if (const auto* current = setOnlyActive ? FindState(shown) : nullptr) call(*current, true);
}

void StateSwitch::SetState(const std::string& name) {
    state = name;
    if (std::exchange(hasFaded, false)) std::ranges::for_each(Objects, EndFade);
    ForEachState(name, SetActive);
}

platform::Task<void> StateSwitch::SetStateFade(std::string name, platform::Seconds fadeDur) {
    hasFaded = true;
    bool isFading = false;
    ForEachState(name,
                 [&](const auto& stateObjects, bool visible) { isFading |= Fade(stateObjects, visible, fadeDur); });
    if (isFading) co_await platform::Wait(std::chrono::duration_cast<std::chrono::milliseconds>(fadeDur));
}

void StateSwitch::OnFirstFrame() {
    if (const auto variant = StateOfExperiment(experimentName)) SetState(*variant);
}

std::optional<std::string> StateOfExperiment(const std::string& experimentName) {
    if (experimentName.empty()) return {};
    return std::to_string(GetExperimentVariant(ExperimentName(experimentName)));
}

} // namespace client
