#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Assets.h"
#include "platform/scene/Engine.h"

namespace game {
class LivePlayer;
}

namespace client {

// The places where features can add something: on the home screen, on the events page and in the settings. Each
// enumeration lists its entries in the order in which they are shown or checked, and ends with `End`.

/// The tabs of the bar at the bottom, except the home tab and the shop's tab.
enum class HomeTab { Achievements, Leagues, Events, RewardPass, End };

/// The round buttons in a row on the home screen.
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

/// Buttons that remind the player of something. The row of HomeShortcut buttons contains at most one of them: the first
/// in this order that is due.
enum class HomeReminder { ProgressiveOffer, DailyBonus, PiggyBank, PickPrize, Partner, HowToPlay, End };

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

/// Rows of the match list that are not matches against other players.
enum class MatchListRow {
    Offline,
    InviteFriend,
    SocialConnect,
    Missions,
    SeasonalAchievement,
    UnfinishedMatch, // an unfinished match of a game mode; listed after the matches in which it is the player's turn
    Wordly,          // the rows from here to `MiniGame` offer a game; only some of them are shown at a time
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

/// Prompts that may open by themselves on the home screen, in the order in which they are usually checked.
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
    PendingLink,
    LoginCalendar,
    EndedLeague,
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
    Notifications, // used only by tests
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
    BrainChallenge,
    WeekendTourneyReward,
    BoardSize,
    AchievementNews,
    End
};

/// A button with an icon and a label, for entries that need no layout and class of their own.
struct HomeButton {
    std::string icon;    // path of a picture, such as "Art/Icons/Trophy"
    std::string textKey; // key of the label in the text sheet "General"
    std::function<void()> open;
    /// Whether the button is shown; always, if this is not set. Must be fast, since it is called often.
    std::function<bool()> isVisible = {};
    /// Returns the number on the badge; 0 for no badge.
    std::function<int()> badge = {};
    /// Returns a text beside the label, such as the current language.
    std::function<std::string()> value = {};
    /// Whether the icon keeps its own colours. All other icons are tinted.
    bool hasColours = false;
    /// For settings that can be switched on and off: returns whether the setting is on. `open` switches the setting.
    std::function<bool()> isOn = {};
    /// Whether the settings dialog closes before `open` is called, or stays open behind what `open` shows.
    enum class Settings { CloseFirst, StayOpen } settings = Settings::CloseFirst;
};

/// What a feature shows in one place of the home screen.
struct HomeEntry {
    std::string layout;
    /// Whether the entry is shown; always, if this is not set. Must be fast, since it is called often.
    std::function<bool()> isVisible;
    std::shared_ptr<const HomeButton> button; // null unless the entry was added with HomeEntries::AddButton
};

/// Badges on the home screen's own buttons and tabs. Several features may add to the same badge. `Messages` is an
/// exception: it makes the button for messages visible.
enum class HomeBadge { Coins, FreeCoins, Messages, UnreadMessages, NewEvent, ClaimableEvent };

/// How the player has reached the home screen: by starting the game, from another page, or after a match.
enum class HomeArrival { Start, Return, AfterMatch };

/// Shows a prompt if it is due, and completes when it is closed. Returns true if no other prompt should open after it.
using HomePrompter = std::function<platform::Task<bool>(HomeArrival arrival)>;
/// Opens a feature. `source` is the place from which the player comes, for analytics.
using HomeDestination = std::function<void(const std::string& source)>;

/// Everything that features add to the home screen. The code of the home screen itself does not depend on the features.
/// Each feature adds its entries when it registers:
///
///     HomeEntries& home = HomeEntries::Get();
///     home.AddEntry<PiggyBankCarouselItem>(HomeCard::PiggyBank, "UI/Carousel/PiggyBankCarouselItem", &IsUnlocked);
///     home.AddButton(HomeShortcut::Team, {"Art/Icons/Friends", "home_team", &OpenTeam, &HasTeam});
///     home.AddEntry<TabButton>(HomeTab::Events, "UI/Events/EventsTab", &HasEvents);
///     home.AddScreen<TravelWorldView>("TravelWorldView", "UI/Travel/TravelWorldView");
///     home.AddPrompt(HomePrompt::PiggyBank, &PromptPiggyBank);
///     home.AddDestination(KnownETs::FeaturePiggyBank, &OpenPiggyBank);
///
/// If no feature adds an entry for a place, nothing is shown there.
class HomeEntries : public platform::Object {
public:
    explicit HomeEntries(platform::Engine& engine);
    static HomeEntries& Get();

    /// Adds an entry to this place of the home screen. `layout` is the path of the entry's layout, and `Root` the class
    /// of the layout's root component.
    template <class Root, class Place>
    void AddEntry(Place place, const std::string& layout, std::function<bool()> isVisible = {}) {
        platform::Assets::Get().Expect<Root>(layout);
        AddUnique(Entries<Place>(), place, HomeEntry{layout, std::move(isVisible), {}});
    }
    void AddButton(HomeShortcut place, HomeButton button);
    void AddButton(SettingsRow place, HomeButton button);
    /// Adds a full-screen page, which the home scene can open by its `id`.
    template <class Root> void AddScreen(std::string id, const std::string& layout) {
        platform::Assets::Get().Expect<Root>(layout);
        AddUnique(screens, std::move(id), layout);
    }
    const std::map<std::string, std::string>& Screens() const { return screens; }
    void AddPrompt(HomePrompt place, HomePrompter prompter);
    void AddDestination(int featureEtid, HomeDestination destination);

    /// Returns the entries that are shown now, in display order.
    template <class Place> std::vector<const HomeEntry*> FindAllVisible() const {
        std::vector<const HomeEntry*> visible;
        for (const auto& [place, entry] : std::get<std::map<Place, HomeEntry>>(entries))
            if (HasEnoughBefore(place, visible.size()) && IsVisible(entry)) visible.push_back(&entry);
        return visible;
    }
    /// Returns the entry of this place. Returns null if there is none, or if it is not shown now.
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
    /// Opens a feature with the function that AddDestination has registered for it. Returns false if there is none.
    bool OpenFeature(int featureEtid, const std::string& source) const;

    void AddBadge(HomeBadge badge, std::function<bool()> reason);
    int CountBadges(HomeBadge badge) const;
    bool HasBadge(HomeBadge badge) const { return CountBadges(badge) > 0; }
    static int BadgeNumberOf(const HomeButton& button);

    /// Emitted when entries may have become visible or hidden.
    platform::Signal<> changed;
    /// Emit it when a new prompt is due while the home screen is already shown.
    platform::Signal<> promptBecameDue;
    /// Emitted when the player returns to the home screen from a match or another screen.
    platform::Signal<> returnedHome;
    /// Emit it to switch to another tab. The arguments are the tab's name and the source for analytics.
    platform::Signal<const std::string&, const std::string&> tabRequested;
    /// Whether a tutorial is running. During a tutorial, no prompt opens, and widgets that the tutorial may highlight
    /// do not move. The tutorials set this function.
    std::function<bool()> isTutorialRunning = [] { return false; };
    /// Whether a match is on screen. Set by the board.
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
    /// Allows an ad only after the first five cards.
    static bool HasEnoughBefore(HomeCard card, size_t before) { return card != HomeCard::NativeAd || before >= 5; }
    static bool HasEnoughBefore(auto, size_t) { return true; }
    /// Calls a callback that a feature has set. Returns `fallback` if there is no callback, and `Answer()` if the
    /// callback throws.
    template <class Answer> static Answer CallOrDefault(const std::function<Answer()>& function, Answer fallback);
    void SubscribeToPlayer();

    template <class... Places> using EntriesOf = std::tuple<std::map<Places, HomeEntry>...>;
    EntriesOf<HomeTab, HomeShortcut, HomeReminder, HomeCard, MatchListRow, EventsCard, SettingsRow> entries;
    std::map<HomePrompt, HomePrompter> prompts;
    std::map<int, HomeDestination> destinations; // key: entity template id of the feature
    std::map<std::string, std::string> screens;  // key: the id of the screen; value: the path of its layout
    std::multimap<HomeBadge, std::function<bool()>> badges;
    std::weak_ptr<game::LivePlayer> player;
    bool didCommandsRun = false;
};

} // namespace client
