#pragma once

#include "services/social/matches/Match.h"

namespace client {

class ILocalizationManager;

/// As long as this lives, all texts are in the opponent's language.
class OpponentWords {
public:
    explicit OpponentWords(const Match& match);
    ~OpponentWords();
    OpponentWords(const OpponentWords&) = delete;
    OpponentWords& operator=(const OpponentWords&) = delete;

private:
    std::shared_ptr<ILocalizationManager> ours;
};

/// What his phone will tell him.
template <class Write> auto InOpponentsWords(const Match& match, Write write) {
    const OpponentWords words(match);
    return write();
}

} // namespace client
