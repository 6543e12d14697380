#pragma once

#include "services/social/matches/Match.h"

namespace client {

class ILocalizationManager;

/// Switches all texts to the opponent's language while it lives.
class OpponentWords {
public:
    explicit OpponentWords(const Match& match);
    ~OpponentWords();
    OpponentWords(const OpponentWords&) = delete;
    OpponentWords& operator=(const OpponentWords&) = delete;

private:
    std::shared_ptr<ILocalizationManager> ours;
};

/// Calls `write` with all texts in the opponent's language, e.g. for push notifications.
template <class Write> auto InOpponentsWords(const Match& match, Write write) {
    const OpponentWords words(match);
    return write();
}

} // namespace client
