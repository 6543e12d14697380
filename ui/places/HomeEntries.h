#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"

namespace game {
class LivePlayer;
}

namespace client {

// The places of the home scene, in the order in which the player meets them. Each enumeration ends with `End`.

/// The pages of the bar at the bottom. Home itself stands in the middle, and the shop beside it while there is room.
enum class HomeTab { Achievements, Leagues, Events, RewardPass, End };

/// The row of round buttons below the player's own things.
enum class HomeShortcut {
    Offers,
    AdLadder,
    Events,
    DailyBonus,
    Team,
    SecondDailyBonus,
    Leaderboards,
    League,
    Friends,
    StarterBundle,
    Subscription,
    Decoration,
    RewardedApp,
    End
};

/// What the player should think of, among the round buttons: one at a time, the first that is wanted.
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
    Offline,
    InviteFriend,
    SocialConnect,
    Missions,
    SeasonalAchievement,
    LeftMatch, // of a mode, begun and not finished: stands with those in which it is his turn
    Wordly,    // from here on a few are chosen
    Survivor,
    PickPrize,
    ThemedMatch,
    DuelJourney,
    SoloPuzzle,
    WackyMode,
    MiniGame,
    Teasers,
    NativeAd,
    End
};

enum class EventsCard {
    SoloPuzzle,
    SoloJourney,
    DuelJourney,
    CollectionEvent,
    Race,
    Survivor,
    Quest,
    TravelWorld,
    End
};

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
    OtherGame,
    DeleteAccount,
    Developer,
    End
};

/// What may open by itself when the player arrives at home, in its usual order. A new one needs a row in
/// `lobby/home/PromptRules.h`, for which the compiler asks: after which arrivals it comes, and how often.
enum class HomePrompt {
    Reminder,
    TileStyleIntro, // before it opens it may keep all others back
    FirstMatch,
    NewAccount,
    Lesson,
    Missions,
    Account,
    PendingReward,
    LevelUp,
    SeasonReward,
    LatePurchase,
    Invitation,
    LoginCalendar,
    EndedLeague, // a gift comes before news that may be bad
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
    MonthChests,
    EndedRewardPass,
    FirstInvitation,
    Notifications, // while he waits for somebody's answer
    NewMatch,
    FeatureUnlocked,
    NewQuest,
    EventBegins,
    ProgressiveOffer,
    SoloJourney,
    PickPrize,
    PiggyBank,
    Milestones,
    Achievements,
    LimitedAvatars,
    BrainChallengeReward,
    WeekendTourneyReward,
    BoardSize,
    AchievementNews,
    End
};

/// A button that needs no class of its own: a picture, a word, and where it leads.
struct HomeButton {
    std::string icon;    // "Art/Icons/Trophy"
    std::string textKey; // of General
    std::function<void()> open;
    /// As for every entry.
    std::function<bool()> isWanted = {};
    /// How much waits behind it, if anything does.
    std::function<int()> badge = {};
    /// Stands beside the word, such as the language that is set.
    std::function<std::string()> value = {};
    /// Whether the picture has colours of its own; others take that of the screen.
    bool hasColours = false;
    /// Given for something that is switched: `open` switches it.
    std::function<bool()> isOn = {};
    /// In the settings: whether they are gone before it opens, or lie below it.
    enum class Settings { CloseFirst, StayOpen } settings = Settings::CloseFirst;
};

/// What a feature shows in one of these places.
struct HomeEntry {
    std::string layout;
    /// Asked often, so it sends no request and computes little. Without it the entry is always wanted.
    std::function<bool()> isWanted;
    std::shared_ptr<const HomeButton> button; // of those that were handed in as such
};

/// Small marks on the fixed buttons of the home screen. Several features may have reasons for one.
enum class HomeBadge { Coins, FreeCoins, Messages, UnreadMessages, NewEvent, WaitingEvent };

enum class HomeArrival { Start, Return, AfterMatch };
/// Ends when its dialog is closed; true when nothing else should open this time.
using HomePrompter = std::function<platform::Task<bool>(HomeArrival arrival)>;
/// Leads to a feature; the source says what led there, for analytics.
using HomeWay = std::function<void(const std::string& source)>;

/// What features put into the home scene, which names none of them. Each fills its places when it registers:
///
///     HomeEntries& home = HomeEntries::Get();
///     home.Show<PiggyBankCarouselItem>(HomeCard::PiggyBank, "UI/Carousel/PiggyBankCarouselItem", &IsUnlocked);
///     home.Button(HomeShortcut::Team, {"Art/Icons/Friends", "home_team", &OpenTeam, &HasTeam});
///     home.Show<TabButton>(HomeTab::Events, "UI/Events/EventsTab", &HasEvents);
///     home.Screen<TravelWorldView>("TravelWorldView", "UI/Travel/TravelWorldView");
///     home.Prompt(HomePrompt::PiggyBank, &PromptPiggyBank);
///     home.Destination(KnownETs::FeaturePiggyBank, &OpenPiggyBank);
///
/// A place that nobody has filled does not exist for the player.
class HomeEntries : public platform::Object {
public:
    explicit HomeEntries(platform::Engine& engine);
    static HomeEntries& Get();

    /// The place says where; the layout's root is a `Root`.
    template <class Root, class Place>
    void Show(Place place, const std::string& layout, std::function<bool()> isWanted = {}) {
        platform::Assets::Get().Expect<Root>(layout);
        Fill(Entries<Place>(), place, HomeEntry{layout, std::move(isWanted), {}});
    }
    void Button(HomeShortcut place, HomeButton button);
    void Button(SettingsRow place, HomeButton button);
    /// A full page that slides in over home: `scene.BeginShowScreenAsync(id, parameters)`. Made when it is first shown.
    template <class Root> void Screen(std::string id, const std::string& layout) {
        platform::Assets::Get().Expect<Root>(layout);
        Fill(screens, std::move(id), layout);
    }
    const std::map<std::string, std::string>& Screens() const { return screens; }
    void Prompt(HomePrompt place, HomePrompter prompter);
    void Destination(int featureEtid, HomeWay way);

    /// What is to be seen now, in its order.
    template <class Place> std::vector<const HomeEntry*> Wanted() const {
        std::vector<const HomeEntry*> wanted;
        for (const auto& [place, entry] : std::get<std::map<Place, HomeEntry>>(entries))
            if (HasRoom(place, wanted.size()) && IsWanted(entry)) wanted.push_back(&entry);
        return wanted;
    }
    /// Null unless it is to be seen now.
    template <class Place> const HomeEntry* FindWanted(Place place) const {
        const auto& all = std::get<std::map<Place, HomeEntry>>(entries);
        const auto found = all.find(place);
        return found != all.end() && IsWanted(found->second) ? &found->second : nullptr;
    }
    template <class Place> bool IsFilled(Place place) const {
        return std::get<std::map<Place, HomeEntry>>(entries).contains(place);
    }
    const std::map<HomePrompt, HomePrompter>& Prompts() const { return prompts; }
    bool HasWay(int featureEtid) const { return ways.contains(featureEtid); }
    /// Whether there is a way to that feature; if so, it is taken.
    bool Go(int featureEtid, const std::string& source) const;

    void Badge(HomeBadge badge, std::function<bool()> reason);
    int CountBadges(HomeBadge badge) const;
    bool HasBadge(HomeBadge badge) const { return CountBadges(badge) > 0; }
    static int CountWaiting(const HomeButton& button);

    /// Entries may answer otherwise now: told once at the end of a frame in which commands ran.
    platform::Signal<> changed;
    /// For what comes up while the player is at home already: his prompts are asked once more, unless something else is
    /// in front. May be said again until the prompt was shown.
    platform::Signal<> promptIsDue;
    /// The player is back at home, from a match or another screen.
    platform::Signal<> cameBack;
    /// Turns to a page of the bar, by the name of its tab; the source goes to analytics.
    platform::Signal<const std::string&, const std::string&> tabIsWanted;
    /// Set by the lessons. While one runs nothing opens by itself, and what it points at stays where it is.
    std::function<bool()> isLessonRunning = [] { return false; };
    /// Set by the board: whether the player looks at a match now.
    std::function<bool()> isMatchInFront = [] { return false; };

private:
    template <class Place> std::map<Place, HomeEntry>& Entries() {
        return std::get<std::map<Place, HomeEntry>>(entries);
    }
    template <class Place> void Add(Place place, const std::string& layout, HomeButton button);
    template <class Key, class Value> static void Fill(std::map<Key, Value>& all, Key key, Value value) {
        if (all.contains(key)) ReportTaken(ToText(key));
        all.emplace(std::move(key), std::move(value));
    }
    static std::string ToText(const std::string& key) { return key; }
    static std::string ToText(auto key) { return std::to_string(int(key)); }
    [[noreturn]] static void ReportTaken(const std::string& place);
    static bool IsWanted(const HomeEntry& entry);
    /// An ad is never among the first cards.
    static bool HasRoom(HomeCard card, size_t before) { return card != HomeCard::NativeAd || before >= 5; }
    static bool HasRoom(auto, size_t) { return true; }
    /// What a feature answers; the default when it fails.
    template <class Answer> static Answer Ask(const std::function<Answer()>& question, Answer otherwise);
    void FollowPlayer();

    template <class... Places> using EntriesOf = std::tuple<std::map<Places, HomeEntry>...>;
    EntriesOf<HomeTab, HomeShortcut, HomePill, HomeCard, MatchListRow, EventsCard, SettingsRow> entries;
    std::map<HomePrompt, HomePrompter> prompts;
    std::map<int, HomeWay> ways;                // by the feature's record
    std::map<std::string, std::string> screens; // layouts, by the id of the screen
    std::multimap<HomeBadge, std::function<bool()>> badges;
    std::weak_ptr<game::LivePlayer> player;
    bool didCommandsRun = false;
};

} // namespace client
