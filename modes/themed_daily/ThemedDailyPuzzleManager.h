#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Task.h"
#include "ui/Reminders.h"

namespace client {

struct Features;
struct MatchResult;
void RegisterThemedDaily(Features& features);

/// Runs one match a day against a bot, on a board with the day's theme.
class ThemedDailyPuzzleManager : public platform::Object {
public:
    struct ThemeInfo {
        game::LocalizationKey ThemeName;
        game::AssetRef ThemeIcon;
        platform::Colour ThemeColor, ThemeColorTile;
    };

    /// Also grants the reward of a match that ended just before the game was closed.
    void Init();
    bool IsFeatureUnlocked() const;
    /// Whether today's match can be started. It unlocks at a set hour of the morning.
    bool IsNewMatchAvailable() const;
    /// Whether a match can be resumed: today's, or an earlier one in which the player has begun a turn.
    bool HasUnfinishedMatch() const;
    /// Returns nullopt while the feature is locked, and for an unknown theme.
    std::optional<ThemeInfo> GetThemeInfo(const std::string& themeName) const;
    std::optional<ThemeInfo> GetNextThemeMatchInfo() const;

    /// Resumes the unfinished match, or begins today's.
    platform::DetachedTask<void> Play();
    void ScheduleNotifications(const ScheduleReminder& schedule) const;

private:
    /// Begins today's match and returns its id; empty if there is no board.
    platform::Task<std::string> BeginDailyThemedMatch();
    /// Settles the match and returns the rewards that it granted.
    static platform::DetachedTask<std::vector<game::Grant>> SettleMatch(bool didWin);
    static platform::DetachedTask<MatchResult> SettleResult(MatchResult result);
    platform::DetachedTask<void> SettleLastMatch();
    bool isStarting = false;
};

} // namespace client
