#include "modes/wordly/WordlyManager.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/util/Culture.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/ET.h"
#include "ui/Loc.h"

namespace client {

namespace {

const platform::Log shareLog("client.WordlyManager");

std::string Squares(const game::WordlyBoardWordState& state) {
    std::string rows;
    for (const auto& guess : state.guesses()) {
        rows += '\n';
        for (const auto letter : game::GetLetterStates(guess, state.word()))
            rows += letter == game::WordlyLetterState::Correct  ? "🟩"
                    : letter == game::WordlyLetterState::InWord ? "🟨"
                                                                : "⬛";
    }
    return rows;
}

} // namespace

std::string WordlyManager::GetShareString(const WordlyActiveBoardWord& word, std::string_view source,
                                          bool isHtml) const {
    const auto* state = FindWordState(word);
    const auto* board = ET::Find<game::WordlyGameBoardComponent>(word.gameBoardEtid);
    if (!state || !board || !game::IsWordlyWordFound(*state)) {
        shareLog.Error("Cannot share");
        return {};
    }
    const auto host = Environment::Current ? Environment::Current->Setting("ShareHost") : "";
    std::string link;
    if (!host.empty()) {
        link = fmt::format("https://{}/App/{}?src={}", host, GameConstants::AppId, source);
        if (isHtml) link = Loc::alize(board->share_message().sheet(), "share_link_html", {{"clickUrl", link}});
    }
    game::LocalizationKey textKey = board->share_message();
    if (state->guesses_size() > 1) textKey.set_key(textKey.key() + "_plural");
    const auto date = word.period ? ToLocalTime(word.period->start) : game::Time();
    std::string message = Loc::alize(textKey, {{"guesses", std::to_string(state->guesses_size())},
                                               {"date", word.period ? FormatShortDate(date) : ""},
                                               {"clickUrl", link},
                                               {"board", Squares(*state)}});
    if (!isHtml) return message;
    std::string html;
    for (const char letter : message) letter == '\n' ? html += "<br>" : html += letter;
    return html;
}

} // namespace client
