#include "ui/places/HomeEntries.h"

#include "app/GameState.h"
#include "platform/core/Log.h"
#include "state/LivePlayer.h"

namespace client {

HomeEntries& HomeEntries::Get() { return platform::Engine::Get().Part<HomeEntries>(); }

HomeEntries::HomeEntries(platform::Engine& engine) {
    // Runs after the commands of a frame and before its layout, so that changes are drawn in the same frame.
    engine.AddPhaseCallback(platform::FramePhase::Tweens, [this](platform::Seconds) {
        SubscribeToPlayer();
        if (std::exchange(didCommandsRun, false)) changed();
    });
}

template <class Place> void HomeEntries::Add(Place place, const std::string& layout, HomeButton button) {
    auto isVisible = button.isVisible;
    AddUnique(Entries<Place>(), place,
              HomeEntry{layout, std::move(isVisible), std::make_shared<const HomeButton>(std::move(button))});
}

void HomeEntries::AddButton(HomeShortcut place, HomeButton button) {
    Add(place, "UI/Lobby/Shortcut", std::move(button));
}
void HomeEntries::AddButton(SettingsRow place, HomeButton button) {
    Add(place, "UI/Lobby/SettingsLine", std::move(button));
}
void HomeEntries::AddPrompt(HomePrompt place, HomePrompter prompter) { AddUnique(prompts, place, std::move(prompter)); }
void HomeEntries::AddDestination(int featureEtid, HomeDestination destination) {
    AddUnique(destinations, featureEtid, std::move(destination));
}
void HomeEntries::AddBadge(HomeBadge badge, std::function<bool()> reason) { badges.emplace(badge, std::move(reason)); }

void HomeEntries::SubscribeToPlayer() {
    if (player.lock() == GameState::Player) return;
    player = GameState::Player;
    if (GameState::Player)
        GameState::Player->events.On<game::CommandProcessedModelEvent>(*this,
                                                                       [this](const auto&) { didCommandsRun = true; });
}

template <class Answer> Answer HomeEntries::CallOrDefault(const std::function<Answer()>& function, Answer fallback) {
    try {
        return function ? function() : fallback;
    } catch (const std::exception& error) {
        logger.Error("a callback of a feature failed: {}", error.what());
        return {};
    }
}

bool HomeEntries::IsVisible(const HomeEntry& entry) { return CallOrDefault(entry.isVisible, true); }
int HomeEntries::BadgeNumberOf(const HomeButton& button) { return CallOrDefault(button.badge, 0); }

void HomeEntries::ThrowDuplicate(const std::string& place) {
    throw std::logic_error(fmt::format("two features fill place {} of the home scene", place));
}

int HomeEntries::CountBadges(HomeBadge badge) const {
    const auto [begin, end] = badges.equal_range(badge);
    return int(std::count_if(begin, end, [](const auto& entry) { return CallOrDefault(entry.second, false); }));
}

bool HomeEntries::OpenFeature(int featureEtid, const std::string& source) const {
    const auto destination = destinations.find(featureEtid);
    if (destination == destinations.end()) return false;
    destination->second(source);
    return true;
}

} // namespace client
