// Measures a team chat with 500 messages, without drawing.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "platform/scene/Assets.h"
#include "services/social/chat/ChatManager.h"
#include "social/chat/ChatListView.h"
#include "ui/UntrustedText.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

/// Returns a text of at least `letters` characters. With `isWord`, the text is a single long word.
std::string MakeText(std::size_t letters, bool isWord) {
    std::string text;
    for (std::size_t word = 0; text.size() < letters; ++word)
        text += std::string(word * 31 % 9 + 1, char('a' + word % 26)) + (isWord ? "" : " ");
    return text;
}

std::shared_ptr<ChatLine> MakeChatLine(int number, const std::string& text) {
    auto line = std::make_shared<ChatLine>();
    line->Text = EscapeUntrustedText(text);
    line->UniqueId = std::to_string(number);
    line->SentOn = number;
    line->SentBy = PlayerProfile();
    line->SentBy->PlayerId = 101 + number % 24;
    line->SentBy->ScreenName = "Marigold";
    line->SentBy->AvatarUrl = "Avatar:Owl";
    return line;
}

struct Chat {
    Chat() {
        for (int i = 0; i < 500; ++i)
            lines.push_back(MakeChatLine(i, MakeText(std::size_t(i * 7919 % 740 + 5), false)));
        platform::Node& window = platform::Node::Create("window");
        window.SetSizeDelta({1162, 1900});
        list = platform::Assets::Get().Create("UI/Looks/ChatList", &window)->Get<ChatListView>();
        game.engine->Step();
    }
    RunningGame game;
    std::vector<std::shared_ptr<ChatItem>> lines;
    platform::Ref<ChatListView> list;
};

} // namespace

static void OpenChat(benchmark::State& run) {
    double longest = 0;
    for (auto _ : run) {
        run.PauseTiming();
        Chat chat;
        run.ResumeTiming();
        const double start = CpuMilliseconds();
        chat.list->Render(chat.lines);
        chat.game.engine->Step();
        longest = std::max(longest, CpuMilliseconds() - start);
        longest = std::max(longest, LongestFrame(*chat.game.engine, 200));
    }
    run.counters["longest frame, ms"] = longest;
}
BENCHMARK(OpenChat)->Unit(benchmark::kMillisecond)->Iterations(5);

/// Measures how long an open chat takes to show a new message. The message is a single word of 20 bytes to 64 kB.
static void AddChatLine(benchmark::State& run) {
    Chat chat;
    chat.list->Render(chat.lines);
    LongestFrame(*chat.game.engine, 200);
    const std::string text = MakeText(std::size_t(run.range(0)), true);
    int number = 1000;
    for (auto _ : run) {
        chat.lines.push_back(MakeChatLine(++number, text));
        chat.list->Render(chat.lines);
        chat.game.engine->Step();
    }
}
BENCHMARK(AddChatLine)->Arg(20)->Arg(750)->Arg(64 << 10)->Unit(benchmark::kMillisecond)->Iterations(50);

} // namespace client
