#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"

namespace game {
class LivePlayer;
}

namespace client {

// The places of the home scene, in the order in which the player meets them. Each enumeration ends with `End`.

enum class HomeTab { Achievements, Leagues, Home, Events, RewardPass, End };

/// The row of round buttons below the player's own things.
enum class HomeShortcut {
    Offers,
    AdLadder,
    Events,
    DailyBonus,
    SecondDailyBonus,
    Team,
    Leaderboards,
    League,
    Decoration,
    RewardedApp,
    End
};

/// One small reminder at a time: the first that is wanted.
enum class HomePill { ProgressiveOffer, DailyBonus, PiggyBank, PickPrize, Partner, HowToPlay, End };

enum class HomeCard {
    Account,
    Quest,
    WordJumble,
    LetterChallenge,
    Race,
    Missions,
    WackyMode,
    BrainChallenge,
    WeekendTourney,
    StarterBundle,
    CrownsChest,
    DailyGoal,
    PointsChest,
    InviteFriends,
    SoloJourney,
    CollectionEvent,
    TravelWorld,
    Wordly,
    SoloPuzzle,
    PickPrize,
    Survivor,
    PiggyBank,
    RewardPass,
    LoginCalendar,
    NativeAd,
    End
};

/// What the match list offers beside the matches.
enum class MatchListRow {
    InviteFriend,
    SeasonalAchievement,
    Wordly,
    Survivor,
    PickPrize,
    ThemedMatch,
    DuelJourney,
    SoloPuzzle,
    WackyMode,
    MiniGame,
    End
};

enum class EventsCard { SoloPuzzle, SoloJourney, DuelJourney, CollectionEvent, Survivor, Quest, TravelWorld, End };

enum class SettingsRow {
    Profile,
    CreateAccount,
    EditProfile,
    Statistics,
    Country,
    Language,
    Sound,
    Haptics,
    Battery,
    TileStyles,
    BlockedPlayers,
    Privacy,
    Rules,
    Help,
    Contact,
    Terms,
    PrivacyPolicy,
    PromotionCode,
    DeleteAccount,
    Developer,
    End
};

/// What may open by itself when the player arrives at home.
enum class HomePrompt {
    TileStyleIntro, // only after a match
    Invitation,
    BrainChallengeReward,
    WeekendTourneyReward,
    WackyModeReward,
    Lesson,
    FirstMatch,
    Account,
    PendingReward,
    LatePurchase,
    LoginCalendar,
    DuelJourney,
    WelcomeBack,
    EndedMatches,
    DuelJourneyIntro,
    TrackingReward,
    TileShop,
    Season,
    CollectionEvent,
    TravelWorldIntro,
    SubscriberGifts,
    Planner,
    MessageOfTheDay,
    SoloEventReward,
    PointsChest,
    EndedRewardPass,
    FirstInvitation,
    NewMatch,
    FeatureUnlocked,
    NewQuest,
    ProgressiveOffer,
    SoloJourney,
    PickPrize,
    PiggyBank,
    Milestones,
    Achievements,
    BoardSize, // only after a match
    End
};

/// What a feature shows in one of these places.
struct HomeEntry {
    std::string layout;
    /// Asked often, so it sends no request and computes little. Without it the entry is always wanted.
    std::function<bool()> isWanted;
};

enum class HomeArrival { Start, Return, AfterMatch };
/// Ends when its dialog is closed; true when nothing else should open this time.
using HomePrompter = std::function<platform::Task<bool>(HomeArrival arrival)>;
/// Leads to a feature; the source says what led there, for analytics.
using HomeWay = std::function<void(const std::string& source)>;

/// What features put into the home scene, which names none of them. Each fills its places when it registers:
///
///     HomeEntries& home = HomeEntries::Get();
///     home.Show<PiggyBankCarouselItem>(HomeCard::PiggyBank, "UI/Carousel/PiggyBankCarouselItem", &IsUnlocked);
///     home.Prompt(HomePrompt::PiggyBank, &PromptPiggyBank);
///     home.Destination(KnownETs::FeaturePiggyBank, &OpenPiggyBank);
///
/// A place that nobody has filled does not exist for the player.
class HomeEntries : public platform::Object {
public:
    explicit HomeEntries(platform::Engine& engine);
    static HomeEntries& Get() { return platform::Engine::Get().Part<HomeEntries>(); }

    /// The place says where; the layout's root is a `Root`.
    template <class Root, class Place>
    void Show(Place place, const std::string& layout, std::function<bool()> isWanted = {}) {
        platform::Assets::Get().Expect<Root>(layout);
        Fill(Entries<Place>(), place, HomeEntry{layout, std::move(isWanted)});
    }
    void Prompt(HomePrompt place, HomePrompter prompter) { Fill(prompts, place, std::move(prompter)); }
    void Destination(int featureEtid, HomeWay way) { Fill(ways, featureEtid, std::move(way)); }

    /// What is to be seen now, in its order.
    template <class Place> std::vector<const HomeEntry*> Wanted() const {
        std::vector<const HomeEntry*> wanted;
        for (const auto& [place, entry] : std::get<std::map<Place, HomeEntry>>(entries))
            if (IsWanted(entry)) wanted.push_back(&entry);
        return wanted;
    }
    template <class Place> bool IsFilled(Place place) const {
        return std::get<std::map<Place, HomeEntry>>(entries).contains(place);
    }
    const std::map<HomePrompt, HomePrompter>& Prompts() const { return prompts; }
    /// Whether there is a way to that feature; if so, it is taken.
    bool Go(int featureEtid, const std::string& source) const;

    /// Entries may answer otherwise now: told once at the end of a frame in which commands ran.
    platform::Signal<> changed;
    /// For what comes up while the player is at home already: his prompts are asked once more, unless something else is
    /// in front. May be said again until the prompt was shown.
    platform::Signal<> promptIsDue;

private:
    template <class Place> std::map<Place, HomeEntry>& Entries() {
        return std::get<std::map<Place, HomeEntry>>(entries);
    }
    template <class Key, class Value> static void Fill(std::map<Key, Value>& all, Key key, Value value) {
        if (!all.emplace(key, std::move(value)).second)
            throw std::logic_error(fmt::format("two features fill place {} of the home scene", int(key)));
    }
    static bool IsWanted(const HomeEntry& entry);
    void FollowPlayer();

    template <class... Places> using EntriesOf = std::tuple<std::map<Places, HomeEntry>...>;
    EntriesOf<HomeTab, HomeShortcut, HomePill, HomeCard, MatchListRow, EventsCard, SettingsRow> entries;
    std::map<HomePrompt, HomePrompter> prompts;
    std::map<int, HomeWay> ways; // by the feature's record
    std::weak_ptr<game::LivePlayer> player;
    bool didCommandsRun = false;
};

} // namespace client
