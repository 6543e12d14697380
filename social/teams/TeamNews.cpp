#include "social/teams/TeamNews.h"

#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "ui/ForeignText.h"
#include "ui/Loc.h"
#include "ui/UIUtils.h"

namespace client {

namespace {

constexpr int maxWordLength = 40;

/// Formats a number in the reader's language. `text` may contain the thousands separators of the sender's language.
std::string Number(const std::string& text) {
    std::string digits;
    std::ranges::copy_if(text, std::back_inserter(digits), [](unsigned char c) { return std::isdigit(c); });
    return FormatNumber(ParseNumber<int>(digits).value_or(0));
}

} // namespace

std::string ReadTeamNews(const ChatMessage& message) {
    if (!message.LocBlob) return "";
    const auto& words = message.LocBlob->substitutions();
    const auto literal = [&](const char* name) {
        const auto found = words.find(name);
        return found == words.end() ? std::string() : found->second.literal();
    };
    switch (message.MessageSubType) {
    case ChatMessageSubType::TeamsAchievementsLevelUp:
        return Loc::alize("guild_message_level_up", {{"levelNum", Number(literal("levelNum"))}});
    case ChatMessageSubType::TeamsBeatDuelsJourneyBoss:
        return Loc::alize("guild_message_duels_journey_boss_complete",
                          {{"bossName", EscapeForeignText(BossName(literal("bossName")), maxWordLength)}});
    case ChatMessageSubType::TeamsWinStreak: {
        const auto difficulty = words.find("difficulty");
        const std::string key = difficulty == words.end() ? "" : difficulty->second.blob().key().key();
        const std::string_view known = Loc::FindDifficulty(key);
        return Loc::alize(
            "guild_message_win_streak",
            {{"wins", Number(literal("wins"))}, {"difficulty", Loc::Difficulty(known.empty() ? "Medium" : known)}});
    }
    default: return "";
    }
}

} // namespace client
