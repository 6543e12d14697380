#include "modes/survivor/SurvivorSeat.h"

#include "platform/motion/Move.h"
#include "ui/PlayerIcons.h"

namespace client {

using namespace std::chrono_literals;

void SurvivorSeat::Describe(platform::Description& d) {
    d.Bind<&SurvivorSeat::SeatState, &SurvivorSeat::BotProfile, &SurvivorSeat::EliminatedEffect,
           &SurvivorSeat::SurviveEffect>();
}

void SurvivorSeat::ShowOpponent(const std::string& picture) {
    SeatState->SetState("bot");
    HideEffects();
    if (picturePlace) platform::Destroy(picturePlace.Get());
    picturePlace = CreatePictureNode(*BotProfile);
    if (picture.starts_with("https://"))
        WrapErrors(LoadCustomIcon(picture, picturePlace));
    else
        LoadCannedAvatarIcon(picture.starts_with("Avatar:") ? picture.substr(7) : "Anon", *picturePlace);
}

void SurvivorSeat::ShowEmpty(bool isStillUnknown) {
    SeatState->SetState(isStillUnknown ? "anon" : "empty");
    HideEffects();
}

platform::Task<void> SurvivorSeat::PlayElimination(std::chrono::milliseconds delay) {
    co_await platform::Wait(delay);
    EliminatedEffect->node->SetActive(true);
    EliminatedEffect->opacity = 0;
    co_await FadeTo(*EliminatedEffect, 1, {100ms});
    SeatState->SetState("empty");
    co_await FadeTo(*EliminatedEffect, 0, {700ms});
    EliminatedEffect->node->SetActive(false);
}

platform::Task<void> SurvivorSeat::PlaySurvival(std::chrono::milliseconds delay) {
    co_await platform::Wait(delay);
    SurviveEffect->node->SetActive(true);
    SurviveEffect->opacity = 0;
    co_await FadeTo(*SurviveEffect, 1, {500ms});
}

void SurvivorSeat::HideEffects() {
    for (const auto& effect : {EliminatedEffect, SurviveEffect}) effect->node->SetActive(false);
}

} // namespace client
