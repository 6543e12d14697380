#include "platform/net/HttpClient.h"

#include "platform/core/Trim.h"

#include <curl/curl.h>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <strings.h>
#include <sys/ioctl.h>

namespace platform {

namespace {

struct HeaderList {
    curl_slist* lines = nullptr;
    ~HeaderList() { curl_slist_free_all(lines); }
    void Add(const std::string& line) {
        auto* longer = curl_slist_append(lines, line.c_str());
        if (!longer) throw std::bad_alloc();
        lines = longer;
    }
};

bool IsSameName(const std::string& a, const std::string& b) { return strcasecmp(a.c_str(), b.c_str()) == 0; }

/// A running request, and the data that curl reads and writes until it ends.
struct Transfer {
    Transfer() : easy(curl_easy_init()) {
        if (!easy) throw std::bad_alloc();
    }
    ~Transfer() { curl_easy_cleanup(easy); }
    Transfer(const Transfer&) = delete;

    CURL* easy;
    HttpRequest request;
    HeaderList headers;
    HttpReply reply;
    size_t bodyLimit = 0;
    int* arrivals = nullptr;
    int latencyFrames = 0; // frames until the request leaves: simulated latency
    curl_off_t delivered = 0;
    std::chrono::steady_clock::time_point lastActive = std::chrono::steady_clock::now();
    bool isTooLong = false;
    char error[CURL_ERROR_SIZE] = {};
    Promise<HttpReply> promise;
};

size_t TakeBody(const char* bytes, size_t, size_t count, void* into) {
    auto& transfer = *static_cast<Transfer*>(into);
    transfer.lastActive = std::chrono::steady_clock::now();
    ++*transfer.arrivals;
    if (transfer.reply.body.size() + count > transfer.bodyLimit) {
        transfer.isTooLong = true;
        return 0;
    }
    transfer.reply.body.append(bytes, count);
    return count;
}

size_t TakeHeader(const char* bytes, size_t, size_t count, void* into) {
    auto& transfer = *static_cast<Transfer*>(into);
    ++*transfer.arrivals;
    auto& headers = transfer.reply.headers;
    const std::string_view line(bytes, count);
    if (line.starts_with("HTTP/")) headers.clear(); // drops the headers of a redirect
    const size_t colon = line.find(':');
    if (colon == line.npos) return count;
    headers[std::string(line.substr(0, colon))] = Trim(line.substr(colon + 1));
    return count;
}

constexpr size_t longBody = 64 << 10; // bytes, such as those of a large save

curl_socket_t SocketOf(CURL* easy) {
    curl_socket_t socket = CURL_SOCKET_BAD;
    curl_easy_getinfo(easy, CURLINFO_ACTIVESOCKET, &socket);
    return socket;
}

/// Returns the acknowledged bytes of the request. The system's send buffer does not count: it holds more than a slow
/// connection carries in a minute.
curl_off_t Delivered(CURL* easy) {
    curl_off_t taken = 0;
    int waiting = 0;
    curl_easy_getinfo(easy, CURLINFO_SIZE_UPLOAD_T, &taken);
    if (taken > 0) ioctl(SocketOf(easy), TIOCOUTQ, &waiting);
    return taken - waiting;
}

/// After a change of network, old connections fail silently. A reused one ends if data stays unacknowledged for this
/// time: curl then retries on a new one, and the service handles the request once. New connections have no such
/// timeout, since a save may fill a slow one for longer.
void PrepareForNextUse(CURL* easy) {
    constexpr unsigned milliseconds = 8'000;
    setsockopt(SocketOf(easy), IPPROTO_TCP, TCP_USER_TIMEOUT, &milliseconds, sizeof milliseconds);
}

void SetUp(Transfer& transfer, const HttpClient::Limits& limits) {
    const HttpRequest& request = transfer.request;
    CURL* easy = transfer.easy;
    transfer.bodyLimit = limits.bodyBytes;
    curl_easy_setopt(easy, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_2TLS);
    curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L); // cancelling does not wait for an unresponsive DNS server
    if (request.isDownload || request.body.size() > longBody) { // a reused connection could time out midway
        curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, 1L);
        curl_easy_setopt(easy, CURLOPT_FORBID_REUSE, 1L);
    }
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPALIVE, 1L); // detects idle connections that are dead
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPIDLE, 10L);
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPINTVL, 5L);
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT_MS, long(limits.connect.count()));
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer.error);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, TakeBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, TakeHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, &transfer);

    if (request.method == "GET") {
        curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, request.url.starts_with("https") ? "https" : "http,https");
    } else {
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
        curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        transfer.headers.Add("Expect:"); // sends the body at once, without "100 Continue"
    }
    for (auto header = request.headers.begin(); header != request.headers.end(); ++header) {
        const auto& [name, value] = *header;
        if ((name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos)
            throw std::invalid_argument("a header of several lines");
        if (std::any_of(header + 1, request.headers.end(), [&](auto& later) { return IsSameName(later.first, name); }))
            continue;
        transfer.headers.Add(value.empty() ? name + ";" : name + ": " + value);
    }
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, transfer.headers.lines);
}

} // namespace

struct HttpClient::Transfers : std::enable_shared_from_this<Transfers> {
    explicit Transfers(Limits limits) : limits(limits), multi(curl_multi_init()) {
        if (!multi) throw std::bad_alloc();
    }
    ~Transfers() {
        for (const auto& [easy, transfer] : running) curl_multi_remove_handle(multi, easy);
        running.clear();
        curl_multi_cleanup(multi);
    }

    void Pump() {
        for (const auto& [easy, transfer] : running)
            if (transfer->latencyFrames > 0 && --transfer->latencyFrames == 0) curl_multi_add_handle(multi, easy);
        int count = 0;
        curl_multi_perform(multi, &count);
        if (count > 0 && frameWait > frameWait.zero()) {
            curl_multi_poll(multi, nullptr, 0, int(frameWait.count()), nullptr);
            curl_multi_perform(multi, &count);
        }
        while (const CURLMsg* message = curl_multi_info_read(multi, &count))
            if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
        EndSilentOnes();
        if (!running.empty()) PumpAtNextFrame();
    }

    void EndSilentOnes() {
        const auto now = std::chrono::steady_clock::now();
        std::vector<CURL*> silent;
        for (const auto& [easy, transfer] : running) {
            const curl_off_t delivered = Delivered(easy);
            if (std::exchange(transfer->delivered, delivered) != delivered) transfer->lastActive = now, ++arrivals;
            if (now - transfer->lastActive > limits.idleTimeout) silent.push_back(easy);
        }
        for (CURL* easy : silent) Finish(easy, CURLE_OPERATION_TIMEDOUT);
    }
    void CancelRequests() {
        std::vector<CURL*> awaited;
        for (const auto& [easy, transfer] : running)
            if (!transfer->request.isDownload) awaited.push_back(easy);
        for (CURL* easy : awaited) Finish(easy, CURLE_OPERATION_TIMEDOUT);
    }

    /// A restart of the game drops pending callbacks: `pump` expires, and the next request starts it again.
    void PumpAtNextFrame() {
        if (!pump.expired()) return;
        auto mark = std::make_shared<char>();
        pump = mark;
        MainLoop::Get().AtNextFrame([self = weak_from_this(), mark = std::move(mark)]() mutable {
            mark.reset();
            if (const auto transfers = self.lock()) transfers->Pump();
        });
    }

    void Finish(CURL* easy, CURLcode result) {
        const auto found = running.find(easy);
        const auto transfer = std::move(found->second);
        running.erase(found);
        PrepareForNextUse(easy);
        curl_multi_remove_handle(multi, easy);
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        HttpReply& reply = transfer->reply;
        reply.status = int(status);
        if (transfer->isTooLong)
            reply.error = "the answer is too long";
        else if (result != CURLE_OK)
            reply.error = transfer->error[0] ? transfer->error : curl_easy_strerror(result);
        transfer->promise.Resolve(std::move(reply));
    }

    const Limits limits;
    std::chrono::milliseconds frameWait{0};
    int latencyFrames = 0;
    int arrivals = 0;
    CURLM* multi;
    std::unordered_map<CURL*, std::unique_ptr<Transfer>> running;
    std::weak_ptr<char> pump;
};

HttpClient::HttpClient(Limits limits) {
    [[maybe_unused]] static const auto ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    transfers = std::make_shared<Transfers>(limits);
}
HttpClient::~HttpClient() = default;

HttpClient& HttpClient::Get() {
    static auto* client = new HttpClient; // never destroyed: static objects may use it at exit
    return *client;
}

Task<HttpReply> HttpClient::Send(HttpRequest request) {
    if (HostOf(request.url).empty()) throw std::invalid_argument("not a web address");
    auto transfer = std::make_unique<Transfer>();
    transfer->request = std::move(request);
    transfer->arrivals = &transfers->arrivals;
    SetUp(*transfer, transfers->limits);
    auto answer = transfer->promise.Wait();
    transfer->latencyFrames = transfers->latencyFrames;
    if (transfer->latencyFrames == 0)
        if (const auto error = curl_multi_add_handle(transfers->multi, transfer->easy); error != CURLM_OK)
            throw std::runtime_error(curl_multi_strerror(error));
    transfers->running.emplace(transfer->easy, std::move(transfer));
    transfers->PumpAtNextFrame();
    return answer;
}

void HttpClient::CancelRequests() { transfers->CancelRequests(); }
int HttpClient::ProgressCount() const { return transfers->arrivals; }
bool HttpClient::IsBusy() const { return !transfers->running.empty() && !transfers->pump.expired(); }
void HttpClient::SetFrameWait(std::chrono::milliseconds frameWait, int latencyFrames) {
    transfers->frameWait = frameWait;
    transfers->latencyFrames = latencyFrames;
}
std::chrono::milliseconds HttpClient::FrameWait() const { return transfers->frameWait; }

std::string HostOf(const std::string& url) {
    const bool isWeb = url.starts_with("https://") || url.starts_with("http://");
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), &curl_url_cleanup);
    if (!isWeb || url.contains('\0') || curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK)
        return {};
    const auto part = [&](CURLUPart which) {
        char* text = nullptr;
        curl_url_get(parsed.get(), which, &text, CURLU_NO_DEFAULT_PORT);
        const std::unique_ptr<char, decltype(&curl_free)> owned(text, &curl_free);
        return std::string(text ? text : "");
    };
    const std::string port = part(CURLUPART_PORT);
    return part(CURLUPART_HOST) + (port.empty() ? "" : ":" + port);
}

std::string EscapeUrl(std::string_view text) {
    std::string escaped;
    for (const unsigned char c : text) {
        const bool isPlain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
        if (isPlain || std::string_view("-_.~").contains(char(c)))
            escaped += char(c);
        else
            escaped += fmt::format("%{:02X}", c);
    }
    return escaped;
}

std::string UnescapeUrl(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char code = 0;
        const std::string_view digits = text.substr(std::min(i + 1, text.size()), 2);
        const auto end = digits.data() + digits.size();
        const bool isEscaped =
            text[i] == '%' && digits.size() == 2 && std::from_chars(digits.data(), end, code, 16).ptr == end;
        plain += isEscaped ? char(code) : text[i] == '+' ? ' ' : text[i];
        if (isEscaped) i += 2;
    }
    return plain;
}

} // namespace platform
