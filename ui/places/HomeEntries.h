#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"

namespace game {
class LivePlayer;
}

namespace client {

// The places of the home scene, in display order. Each enumeration ends with `End`.

/// The tabs of the bar at the bottom. Home is in the middle, and the shop beside it if there is room.
enum class HomeTab { Achievements, Leagues, Events, RewardPass, End };

/// The row of round buttons.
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

/// Reminders among the round buttons. Only the first visible one is shown.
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

/// Rows of the match list besides the matches.
enum class MatchListRow {
    Offline,
    InviteFriend,
    SocialConnect,
    Missions,
    SeasonalAchievement,
    UnfinishedMatch, // an unfinished match of a game mode, listed after the player's turns
    Wordly,          // offers to play, up to MiniGame; only some of them are shown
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

/// Prompts that may open by themselves when the player arrives at home, in their usual order. A new one needs a row in
/// `lobby/home/PromptRules.h`, which the compiler checks: after which arrivals it opens, and how often.
enum class HomePrompt {
    Reminder,
    TileStyleIntro,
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
    EndedLeague, // rewards come before possibly bad news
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
    Notifications, // not used: the bell beside a match asks for permission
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

/// A button with an icon and a label that needs no class of its own.
struct HomeButton {
    std::string icon;    // "Art/Icons/Trophy"
    std::string textKey; // key of the General sheet
    std::function<void()> open;
    /// See HomeEntry.
    std::function<bool()> isVisible = {};
    /// Returns the number on the badge; 0 for no badge.
    std::function<int()> badge = {};
    /// Returns a text beside the label, such as the current language.
    std::function<std::string()> value = {};
    /// Whether the icon keeps its own colours; others are drawn in the screen's colour.
    bool hasColours = false;
    /// Set for toggles: returns the state, and `open` switches it.
    std::function<bool()> isOn = {};
    /// Whether the settings close before `open` is called.
    enum class Settings { CloseFirst, StayOpen } settings = Settings::CloseFirst;
};

/// What a feature shows in one of the places.
struct HomeEntry {
    std::string layout;
    /// Whether the entry is shown; without it, always. Called often, so it must be fast and must not send requests.
    std::function<bool()> isVisible;
    std::shared_ptr<const HomeButton> button; // null unless the entry was added with Button
};

/// Badges on the fixed buttons of the home screen. Several features may add to one.
enum class HomeBadge { Coins, FreeCoins, Messages, UnreadMessages, NewEvent, WaitingEvent };

enum class HomeArrival { Start, Return, AfterMatch };
/// Completes when the prompt is closed. Returns true if no other prompt should open this time.
using HomePrompter = std::function<platform::Task<bool>(HomeArrival arrival)>;
/// Opens a feature. The source is the origin of the visit, for analytics.
using HomeDestination = std::function<void(const std::string& source)>;

/// Everything that features add to the home scene, which knows none of them. A feature fills its places when it
/// registers:
///
///     HomeEntries& home = HomeEntries::Get();
///     home.Show<PiggyBankCarouselItem>(HomeCard::PiggyBank, "UI/Carousel/PiggyBankCarouselItem", &IsUnlocked);
///     home.Button(HomeShortcut::Team, {"Art/Icons/Friends", "home_team", &OpenTeam, &HasTeam});
///     home.Show<TabButton>(HomeTab::Events, "UI/Events/EventsTab", &HasEvents);
///     home.Screen<TravelWorldView>("TravelWorldView", "UI/Travel/TravelWorldView");
///     home.Prompt(HomePrompt::PiggyBank, &PromptPiggyBank);
///     home.Destination(KnownETs::FeaturePiggyBank, &OpenPiggyBank);
///
/// A place that no feature fills is not shown.
class HomeEntries : public platform::Object {
public:
    explicit HomeEntries(platform::Engine& engine);
    static HomeEntries& Get();

    /// Adds a layout with a root of class `Root`.
    template <class Root, class Place>
    void Show(Place place, const std::string& layout, std::function<bool()> isVisible = {}) {
        platform::Assets::Get().Expect<Root>(layout);
        AddUnique(Entries<Place>(), place, HomeEntry{layout, std::move(isVisible), {}});
    }
    void Button(HomeShortcut place, HomeButton button);
    void Button(SettingsRow place, HomeButton button);
    /// Adds a full page that slides in over home: `scene.BeginShowScreenAsync(id, parameters)`. It is created on first
    /// use.
    template <class Root> void Screen(std::string id, const std::string& layout) {
        platform::Assets::Get().Expect<Root>(layout);
        AddUnique(screens, std::move(id), layout);
    }
    const std::map<std::string, std::string>& Screens() const { return screens; }
    void Prompt(HomePrompt place, HomePrompter prompter);
    void Destination(int featureEtid, HomeDestination destination);

    /// Returns the entries that are shown now, in order.
    template <class Place> std::vector<const HomeEntry*> FindAllVisible() const {
        std::vector<const HomeEntry*> visible;
        for (const auto& [place, entry] : std::get<std::map<Place, HomeEntry>>(entries))
            if (HasRoom(place, visible.size()) && IsVisible(entry)) visible.push_back(&entry);
        return visible;
    }
    /// Returns the entry, or null if it is not shown now.
    template <class Place> const HomeEntry* FindVisible(Place place) const {
        const auto& all = std::get<std::map<Place, HomeEntry>>(entries);
        const auto entry = all.find(place);
        return entry != all.end() && IsVisible(entry->second) ? &entry->second : nullptr;
    }
    template <class Place> bool IsFilled(Place place) const {
        return std::get<std::map<Place, HomeEntry>>(entries).contains(place);
    }
    const std::map<HomePrompt, HomePrompter>& Prompts() const { return prompts; }
    bool HasDestination(int featureEtid) const { return destinations.contains(featureEtid); }
    /// Opens a feature. Returns false if it has no destination.
    bool OpenFeature(int featureEtid, const std::string& source) const;

    void Badge(HomeBadge badge, std::function<bool()> reason);
    int CountBadges(HomeBadge badge) const;
    bool HasBadge(HomeBadge badge) const { return CountBadges(badge) > 0; }
    static int BadgeNumberOf(const HomeButton& button);

    /// Emitted when the visible entries may have changed: in each frame in which commands ran, and twice a second at
    /// home.
    platform::Signal<> changed;
    /// Emit it when a new prompt is due while the player is already at home. The prompts are then checked again, unless
    /// something else is in front. It may be emitted repeatedly until the prompt is shown.
    platform::Signal<> promptIsDue;
    /// Emitted when the player returns to home from a match or another screen.
    platform::Signal<> returnedHome;
    /// Emit it to switch to a tab, with the tab's name and the source for analytics.
    platform::Signal<const std::string&, const std::string&> tabRequested;
    /// Set by the tutorials. While a tutorial runs, no prompt opens, and the widgets that it highlights do not move.
    std::function<bool()> isTutorialRunning = [] { return false; };
    /// Set by the board: whether the player looks at a match now.
    std::function<bool()> isMatchShown = [] { return false; };

private:
    template <class Place> std::map<Place, HomeEntry>& Entries() {
        return std::get<std::map<Place, HomeEntry>>(entries);
    }
    template <class Place> void Add(Place place, const std::string& layout, HomeButton button);
    template <class Key, class Value> static void AddUnique(std::map<Key, Value>& all, Key key, Value value) {
        if (all.contains(key)) ThrowDuplicate(ToText(key));
        all.emplace(std::move(key), std::move(value));
    }
    static std::string ToText(const std::string& key) { return key; }
    static std::string ToText(auto key) { return std::to_string(int(key)); }
    [[noreturn]] static void ThrowDuplicate(const std::string& place);
    static bool IsVisible(const HomeEntry& entry);
    /// Keeps ads out of the first five cards.
    static bool HasRoom(HomeCard card, size_t before) { return card != HomeCard::NativeAd || before >= 5; }
    static bool HasRoom(auto, size_t) { return true; }
    /// Calls a feature's function. Returns `fallback` if there is none, and an empty answer if it throws.
    template <class Answer> static Answer CallOrDefault(const std::function<Answer()>& function, Answer fallback);
    void SubscribeToPlayer();

    template <class... Places> using EntriesOf = std::tuple<std::map<Places, HomeEntry>...>;
    EntriesOf<HomeTab, HomeShortcut, HomePill, HomeCard, MatchListRow, EventsCard, SettingsRow> entries;
    std::map<HomePrompt, HomePrompter> prompts;
    std::map<int, HomeDestination> destinations; // by the feature's record
    std::map<std::string, std::string> screens;  // layouts, by the id of the screen
    std::multimap<HomeBadge, std::function<bool()>> badges;
    std::weak_ptr<game::LivePlayer> player;
    bool didCommandsRun = false;
};

} // namespace client
