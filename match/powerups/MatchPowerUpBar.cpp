#include "match/powerups/MatchPowerUpBar.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/ViewEventBus.h"
#include "match/powerups/PowerUpLessons.h"
#include "match/powerups/PowerUps.h"
#include "platform/motion/Move.h"
#include "platform/scene/Arrangers.h"
#include "state/Flags.h"
#include "ui/HighlightableElements.h"

namespace client {

using namespace std::chrono_literals;

void MatchPowerUpBar::Describe(platform::Description& d) {
    d.Bind<&MatchPowerUpBar::Glow, &MatchPowerUpBar::slotTemplate, &MatchPowerUpBar::rootContainer,
           &MatchPowerUpBar::buttons, &MatchPowerUpBar::useReminder, &MatchPowerUpBar::reminderTopSpacer,
           &MatchPowerUpBar::reminderText, &MatchPowerUpBar::coinVideo>();
    d.Optional<&MatchPowerUpBar::isCompact>();
}

void MatchPowerUpBar::Init(PowerUpOwner& puzzle) {
    owner = &puzzle;
    const auto sync = [this](const auto&) { SyncInventory(); };
    auto& playerEvents = GameState::Player->events;
    playerEvents.OffAll(*this); // a screen calls Init() again for each puzzle
    playerEvents.On<game::ResourceChangedModelEvent>(*this, sync);
    playerEvents.On<game::SoloPowerupUsedModelEvent>(*this, sync);
    if (const auto& bus = ServiceLocator::ViewEvents) {
        bus->OffAll(*this);
        bus->On<game::PowerUpSequenceCompleteViewEvent>(*this, sync);
        bus->On<game::LetterPlacedViewEvent>(*this, sync);
        bus->On<game::LetterPlacedInTrayViewEvent>(*this, sync);
    }
    SyncInventory();
    coinVideo->SetOwner(owner);
}

void MatchPowerUpBar::SetVisible(bool isVisible) {
    if (!isVisible) {
        useReminder->node->SetActive(false);
        return rootContainer->node->SetActive(false);
    }
    SyncInventory();
    if (!rootContainer->node->IsActive()) {
        rootContainer->node->SetActive(true);
        rootContainer->opacity = 0;
        FadeTo(*rootContainer, 1, {500ms});
    }
}

void MatchPowerUpBar::ShowUseReminder(const std::string& text) {
    StopTweens(*useReminder);
    useReminder->opacity = 1;
    useReminder->node->SetActive(true);
    reminderTopSpacer->SetActive(ShowsTimeLeft());
    reminderText->SetText(text);
}

void MatchPowerUpBar::HideUseReminder() {
    if (useReminder->node->IsActive())
        FadeTo(*useReminder, 0, {500ms}).OnComplete([this] { useReminder->node->SetActive(false); });
}

platform::Task<void> MatchPowerUpBar::PulsePowerups(std::string powerUp) {
    for (const auto& slot : std::vector(slots)) {
        if (!slot || (!powerUp.empty() && GetPowerUp(slot->Etid()).Event != powerUp)) continue;
        PunchScale(*slot->node, {.25f, .25f, .25f}, 400ms, {.vibrations = 8, .elasticity = .5f});
        co_await platform::Wait(300ms);
    }
}

void MatchPowerUpBar::MakeSlots(const std::vector<int>& powerUps) {
    if (std::ranges::equal(slots, powerUps, {}, [](const auto& slot) { return slot ? slot->Etid() : 0; })) return;
    for (const auto& slot : slots)
        if (slot) DestroyNow(slot->node);
    slots.clear();
    for (const int etid : powerUps) {
        auto& slotNode = platform::Copy(*slotTemplate, slotTemplate->Parent());
        slotNode.SetSiblingIndex(slotTemplate->SiblingIndex() + int(slots.size()) + 1);
        slotNode.SetActive(true);
        auto& slot = *slotNode.Get<PowerUpSlot>();
        slot.Show(etid, GetPowerUpFace(*owner, etid), isCompact);
        slot.clicked.Add(*this, &MatchPowerUpBar::OnSlotClicked);
        slots.emplace_back(slot);
    }
    // Tutorials highlight the buttons only in matches.
    if (!owner->CurrentMatch()) return;
    for (auto* element : node->GetAllBelow<UXHighlightableElement>())
        if (element->node != slotTemplate) element->Register();
}

platform::Node* MatchPowerUpBar::ButtonOf(int etid) const {
    const auto slot = std::ranges::find_if(slots, [&](const auto& each) { return each && each->Etid() == etid; });
    return slot == slots.end() ? nullptr : (*slot)->node.Get();
}

bool MatchPowerUpBar::ShowsTimeLeft() const {
    return std::ranges::any_of(slots, [](const auto& slot) { return slot->Face().EndsAt != platform::EarliestTime; });
}

void MatchPowerUpBar::SyncInventory() {
    if (!owner || !GameState::Player || owner->IsPowerUpInUse()) return;
    MakeSlots(owner->PowerUps());
    for (const auto& slot : slots) {
        PowerUpFace face = GetPowerUpFace(*owner, slot->Etid());
        // Before the player's turn begins, the buttons do not accept taps, but still show their full colour.
        face.IsUsable |= !buttons->interactable;
        slot->Show(slot->Etid(), face, isCompact);
        slot->SetInColumn(isColumn);
        slot->node->SetActive(IsPowerUpTaught(*owner, slot->Etid()));
    }
    const bool hasPriceOrQuantity =
        !isCompact && std::ranges::any_of(slots, [](const auto& slot) { return slot->HasPriceOrQuantity(); });
    for (const auto& slot : slots)
        slot->ReservePriceSpace(hasPriceOrQuantity || (isCompact && slot->HasPriceOrQuantity()));
    coinVideo->UpdateW2E();
}

void MatchPowerUpBar::OnResized() {
    auto& row = *coinVideo->node->Get<platform::Row>();
    isColumn = node->Size().y > node->Size().x;
    if (row.IsEnabled() != isColumn) return;
    auto& column = coinVideo->node->GetOrAdd<platform::Column>();
    column.spacing = row.spacing;
    column.SetEnabled(isColumn);
    row.SetEnabled(!isColumn);
    coinVideo->node->RequestLayout();
    for (const auto& slot : slots) slot->SetInColumn(isColumn);
}

void MatchPowerUpBar::OnFrame() {
    if (!owner) return;
    const auto now = GameTime::Now();
    for (const auto& slot : slots) {
        const auto& face = slot->Face();
        if (face.EndsAt == platform::EarliestTime) continue;
        if (now > face.ChangesAt) return SyncInventory();
        slot->ShowTimeLeft(now);
    }
}

void MatchPowerUpBar::OnSlotClicked(PowerUpSlot& slot) {
    const int etid = slot.Etid();
    const auto& flag = GetPowerUp(etid).Flag;
    const bool isForced = !flag.empty() && game::CheckFlag(*GameState::Player, flag + "_force_enabled");
    if (!isForced && !owner->AcceptsInput()) return;
    if (!slot.Face().IsUsable) return owner->ExplainUnusable(etid);
    if (slot.Face().Shows == PowerUpFace::Active) return;
    if (slot.Face().Shows == PowerUpFace::Video)
        WrapErrors(WatchAndUse(etid));
    else
        owner->UsePowerUp(etid, isForced);
}

platform::DetachedTask<void> MatchPowerUpBar::WatchAndUse(int etid) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    bool isWatched = false;
    {
        const auto hold = owner->PauseClock();
        isWatched = bool(co_await game::FeatureHooks::WatchRewardedVideo(
            {.Reason = "high_cpm_rv_powerup", .Placement = "high_cpm_rv_powerup", .RewardedAmount = -1}));
    }
    if (!node) co_return;
    coinVideo->UpdateW2E();
    if (isWatched) owner->UsePowerUp(etid, true);
}

} // namespace client
