#include "ui/widgets/StateSwitch.h"

#include "content/experiments/ExperimentManager.h"
#include "platform/motion/Move.h"

namespace client {

namespace {

void SetActive(const StateSwitchObjects& set, bool visible) {
    for (const auto& object : set.Objects)
        if (object) object->SetActive(visible);
}

/// Whether anything fades now. What has an opacity group stays active, unseen and out of reach.
bool Fade(const StateSwitchObjects& set, bool visible, platform::Seconds fadeDur) {
    bool isFading = false;
    for (const auto& object : set.Objects) {
        if (!object) continue;
        auto* group = object->Get<platform::OpacityGroup>();
        object->SetActive(visible || group);
        if (!group) continue;
        group->interactable = group->blocksTouches = visible;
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

const StateSwitchObjects* StateSwitch::FirstOf(std::string_view name) const {
    const auto found = std::ranges::find(Objects, name, &StateSwitchObjects::Name);
    return found == Objects.end() ? nullptr : &*found;
}

bool StateSwitch::HasState(std::string_view name) const { return FirstOf(name); }

void StateSwitch::SetState(const std::string& name) {
    state = name;
    for (const auto& set : Objects) SetActive(set, !setOnlyActive && set.Name == name);
    if (const auto* shown = setOnlyActive ? FirstOf(name) : nullptr) SetActive(*shown, true);
}

platform::Task<void> StateSwitch::SetStateFade(std::string name, platform::Seconds fadeDur) {
    bool isFading = false;
    for (const auto& set : Objects) isFading |= Fade(set, !setOnlyActive && set.Name == name, fadeDur);
    if (const auto* shown = setOnlyActive ? FirstOf(name) : nullptr) isFading |= Fade(*shown, true, fadeDur);
    if (isFading) co_await platform::Wait(std::chrono::duration_cast<std::chrono::milliseconds>(fadeDur));
}

void StateSwitch::OnFirstFrame() {
    if (const auto variant = StateOfExperiment(experimentName)) SetState(*variant);
}

std::optional<std::string> StateOfExperiment(const std::string& experimentName) {
    if (experimentName.empty()) return {};
    return std::to_string(GetExperimentVariant(experimentName));
}

} // namespace client
