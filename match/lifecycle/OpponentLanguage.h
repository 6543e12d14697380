#pragma once

#include "services/social/matches/Match.h"

namespace client {

class ILocalizationManager;

/// Switches all texts to the opponent's language until this object is destroyed. Changes nothing if that language is
/// unknown.
class OpponentLanguage {
public:
    explicit OpponentLanguage(const Match& match);
    ~OpponentLanguage();
    OpponentLanguage(const OpponentLanguage&) = delete;
    OpponentLanguage& operator=(const OpponentLanguage&) = delete;

private:
    std::shared_ptr<ILocalizationManager> playerTexts;
};

/// Calls `write` and returns its result. During this call, Loc returns texts in the opponent's language, e.g. for push
/// notifications. If that language is unknown, the texts are in the player's language.
template <class Write> auto InOpponentsLanguage(const Match& match, Write write) {
    const OpponentLanguage language(match);
    return write();
}

} // namespace client
