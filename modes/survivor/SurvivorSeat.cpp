#include "modes/survivor/SurvivorSeat.h"

#include "platform/motion/Move.h"
#include "ui/PlayerIcons.h"

namespace client {

using namespace std::chrono_literals;

void SurvivorSeat::Describe(platform::Description& d) {
    d.Bind<&SurvivorSeat::SeatState, &SurvivorSeat::BotProfile, &SurvivorSeat::EliminatedEffect>();
}

void SurvivorSeat::Seat(const std::string& picture) {
    SeatState->SetState("bot");
    EliminatedEffect->node->SetActive(false);
    if (picturePlace) platform::Destroy(picturePlace.Get());
    picturePlace = MakePicturePlace(*BotProfile);
    if (picture.starts_with("https://"))
        WrapErrors(LoadCustomIcon(picture, picturePlace));
    else
        LoadCannedAvatarIcon(picture.starts_with("Avatar:") ? picture.substr(7) : "Anon", *picturePlace);
}

void SurvivorSeat::Empty(bool isStillUnknown) {
    SeatState->SetState(isStillUnknown ? "anon" : "empty");
    EliminatedEffect->node->SetActive(false);
}

platform::Task<void> SurvivorSeat::DropOut(std::chrono::milliseconds delay) {
    co_await platform::Wait(delay);
    EliminatedEffect->node->SetActive(true);
    EliminatedEffect->opacity = 0;
    co_await FadeTo(*EliminatedEffect, 1, {100ms});
    SeatState->SetState("empty");
    co_await FadeTo(*EliminatedEffect, 0, {700ms});
    EliminatedEffect->node->SetActive(false);
}

} // namespace client
