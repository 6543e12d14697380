#include "lobby/HomeEntries.h"

#include "app/GameState.h"
#include "economy/crowns_chest/CrownsChestCarouselItem.h"
#include "game/GameTest.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"

namespace client {

namespace {

template <class Place> std::vector<Place> FilledPlaces() {
    std::vector<Place> filled;
    for (int place = 0; place < int(Place::End); ++place)
        if (HomeEntries::Get().IsFilled(Place(place))) filled.push_back(Place(place));
    return filled;
}

} // namespace

class HomeEntriesTest : public RunningGameTest {};

/// Whoever fills a place adds it here: all others are still open.
TEST_F(HomeEntriesTest, ThesePlacesAreFilled) {
    EXPECT_EQ(FilledPlaces<HomeTab>(), (std::vector{HomeTab::Events}));
    EXPECT_EQ(FilledPlaces<HomeShortcut>(),
              (std::vector{HomeShortcut::Offers, HomeShortcut::AdLadder, HomeShortcut::Friends,
                           HomeShortcut::StarterBundle, HomeShortcut::Subscription}));
    EXPECT_EQ(FilledPlaces<HomePill>(), (std::vector{HomePill::ProgressiveOffer, HomePill::HowToPlay}));
    EXPECT_EQ(FilledPlaces<HomeCard>(),
              (std::vector{HomeCard::Account, HomeCard::WordJumble, HomeCard::LetterChallenge, HomeCard::BrainChallenge,
                           HomeCard::StarterBundle, HomeCard::CrownsChest, HomeCard::InviteFriends,
                           HomeCard::SoloJourney, HomeCard::Wordly, HomeCard::SoloPuzzle, HomeCard::NativeAd}));
    EXPECT_EQ(FilledPlaces<MatchListRow>(),
              (std::vector{MatchListRow::InviteFriend, MatchListRow::SocialConnect, MatchListRow::Wordly,
                           MatchListRow::ThemedMatch, MatchListRow::SoloPuzzle, MatchListRow::MiniGame,
                           MatchListRow::Teasers, MatchListRow::NativeAd}));
    EXPECT_EQ(FilledPlaces<EventsCard>(), (std::vector{EventsCard::SoloPuzzle, EventsCard::SoloJourney}));
    EXPECT_EQ(FilledPlaces<SettingsRow>(),
              (std::vector{SettingsRow::Profile,       SettingsRow::CreateAccount,  SettingsRow::EditProfile,
                           SettingsRow::Statistics,    SettingsRow::Country,        SettingsRow::Language,
                           SettingsRow::Sound,         SettingsRow::Haptics,        SettingsRow::Battery,
                           SettingsRow::TileStyles,    SettingsRow::BlockedPlayers, SettingsRow::Privacy,
                           SettingsRow::Rules,         SettingsRow::Help,           SettingsRow::Contact,
                           SettingsRow::Terms,         SettingsRow::PrivacyPolicy,  SettingsRow::PromotionCode,
                           SettingsRow::DeleteAccount, SettingsRow::Developer}));
}

TEST_F(HomeEntriesTest, APlaceHasOneEntry) {
    HomeEntries& home = HomeEntries::Get();
    EXPECT_THROW(home.Show<CrownsChestCarouselItem>(HomeCard::CrownsChest, "UI/Carousel/CrownsChestCarouselItem"),
                 std::logic_error);
}

TEST_F(HomeEntriesTest, AsksOnceAfterAllCommandsOfAFrame) {
    int asked = 0;
    HomeEntries::Get().changed.Add(HomeEntries::Get(), [&] { ++asked; });
    engine->Step();
    EXPECT_EQ(asked, 0);
    for (const char* flag : {"a", "b", "c"}) WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1)));
    ComeToRest();
    EXPECT_EQ(asked, 1);
}

} // namespace client
