#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
struct MatchResult;
void RegisterThemedDaily(Features& features);

/// One duel a day against the computer, on a board of the day's theme.
class ThemedDailyPuzzleManager : public platform::Object {
public:
    struct ThemeInfo {
        game::LocalizationKey ThemeName;
        game::AssetRef ThemeIcon;
        platform::Colour ThemeColor, ThemeColorTile;
    };

    /// Settles what a match brings that had ended when the game was closed.
    void Init();
    bool IsFeatureUnlocked() const;
    /// A match a day, from an hour of the morning on.
    bool IsNewMatchAvailable() const;
    /// Whether one waits for the player: today's, or one of an earlier day in which he has begun his turn.
    bool HasUnfinishedMatch() const;
    /// None while the feature is locked, and for a name that no theme has.
    std::optional<ThemeInfo> GetThemeInfo(const std::string& themeName) const;
    std::optional<ThemeInfo> GetNextThemeMatchInfo() const;

    /// Opens the match that was left, or begins today's.
    platform::Errand<void> Play();
    void ScheduleNotifications(const ScheduleReminder& schedule) const;

private:
    /// The id of today's match; empty when there is no board.
    platform::Task<std::string> BeginDailyThemedMatch();
    /// What the match has paid, now or never.
    static platform::Errand<std::vector<game::Grant>> SettleMatch(bool didWin);
    static platform::Errand<MatchResult> ShowReward(MatchResult result);
    platform::Errand<void> SettleLastMatch();
    bool isStarting = false;
};

} // namespace client
