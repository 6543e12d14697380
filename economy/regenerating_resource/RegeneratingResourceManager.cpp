#include "economy/regenerating_resource/RegeneratingResourceManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "app/ViewEventBus.h"
#include "economy/regenerating_resource/RegeneratingResource.h"
#include "state/ISimulationManager.h"
#include "state/Requirements.h"
#include "ui/Loc.h"

namespace client {

using namespace std::chrono_literals;

void RegeneratingResourceManager::Init() {
    game::LivePlayer& player = *GameState::Player;
    regeneratingResources.clear();
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::RegeneratingResource)) {
        const auto* resource = game::FindComponent<game::ResourceComponent>(record);
        if (resource && resource->regenerate_resource_seconds() > 0)
            regeneratingResources.push_back(record->entity_template_id());
    }
    ProcessRegenerateResources();

    player.events.OffAll(*this);
    player.events.On(*this, &RegeneratingResourceManager::OnResourceChanged);
    if (const auto& views = ServiceLocator::ViewEvents) {
        views->OffAll(*this);
        views->On(*this, &RegeneratingResourceManager::OnTimeOffset);
    }
}

void RegeneratingResourceManager::Update() {
    if (isAnyRegenerating) ProcessRegenerateResources();
}

void RegeneratingResourceManager::OnResume() { ProcessRegenerateResources(); }

void RegeneratingResourceManager::OnResourceChanged(const game::ResourceChangedModelEvent& event) {
    const auto isChanged = [&](int etid) { return event.resource_changed() == std::to_string(etid); };
    if (std::ranges::any_of(regeneratingResources, isChanged)) platform::WrapErrors(DelayResume(500ms));
}

platform::Task<void> RegeneratingResourceManager::DelayResume(std::chrono::milliseconds delay) {
    co_await platform::Wait(delay);
    ProcessRegenerateResources();
}

void RegeneratingResourceManager::ProcessRegenerateResources() {
    const auto player = GameState::Player;
    if (!player) return;
    const platform::Time now = GameTime::Now();
    isAnyRegenerating = false;
    std::vector<int> due;
    for (const int etid : regeneratingResources) {
        isAnyRegenerating = isAnyRegenerating || game::IsRegenerating(*player, etid, now);
        if (game::IsRegenerationDue(*player, etid, now)) due.push_back(etid);
    }
    if (!due.empty()) platform::WrapErrors(Enqueue(game::CreateRegenerateResourcesCommand(due)));
}

void RegeneratingResourceManager::ScheduleLocalNotifications(const ScheduleReminder& schedule) const {
    const auto player = GameState::Player;
    const platform::Time now = GameTime::Now();
    const auto milliseconds = std::chrono::floor<std::chrono::milliseconds>(now.time_since_epoch()) % 1s;
    for (const int etid : regeneratingResources) {
        const auto* resource = game::FindComponent<game::ResourceComponent>(*player, etid);
        if (!resource || !resource->has_regenerate_resource_reached_max_notification()) continue;
        const auto& settings = resource->regenerate_resource_reached_max_notification();
        if (settings.notifications().empty() || !game::CheckRequirements(settings.requirements(), *player, now) ||
            !game::IsRegenerating(*player, etid, now))
            continue;
        Random random(int(milliseconds.count()));
        const auto& texts = PickRandom(settings.notifications(), random);
        const auto localize = [](const game::LocalizationKey& text) { return Loc::alize(text.sheet(), text.key()); };
        schedule(game::GetResourceReachesMaxTime(*player, etid, now), localize(texts.title()), localize(texts.body()));
    }
}

} // namespace client
