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
    /// All sockets that curl has opened for this request, to count the bytes that were acknowledged. curl does not
    /// report which of these sockets carries the request.
    std::vector<curl_socket_t> sockets;
    HttpRequest request;
    HeaderList headers;
    HttpReply reply;
    size_t bodyLimit = 0;
    int* progressCount = nullptr;
    int simulatedLatencyFrames = 0; // simulates latency: number of frames before the request is sent
    curl_off_t deliveredBytes = 0;
    std::chrono::steady_clock::time_point lastActive = std::chrono::steady_clock::now();
    bool isBodyTooLong = false;
    char error[CURL_ERROR_SIZE] = {};
    Promise<HttpReply> promise;
};

size_t ReceiveBody(const char* bytes, size_t, size_t count, void* userData) {
    auto& transfer = *static_cast<Transfer*>(userData);
    transfer.lastActive = std::chrono::steady_clock::now();
    ++*transfer.progressCount;
    if (transfer.reply.body.size() + count > transfer.bodyLimit) {
        transfer.isBodyTooLong = true;
        return 0;
    }
    transfer.reply.body.append(bytes, count);
    return count;
}

size_t ReceiveHeader(const char* bytes, size_t, size_t count, void* userData) {
    auto& transfer = *static_cast<Transfer*>(userData);
    ++*transfer.progressCount;
    auto& headers = transfer.reply.headers;
    const std::string_view line(bytes, count);
    if (line.starts_with("HTTP/")) headers.clear(); // drops the headers of a redirect
    const size_t colon = line.find(':');
    if (colon == line.npos) return count;
    headers[std::string(line.substr(0, colon))] = Trim(line.substr(colon + 1));
    return count;
}

// In bytes; requests with a longer body, such as a large save, get a new connection.
constexpr size_t minLongBody = 64 << 10;

int RecordSocket(void* transfer, curl_socket_t socket, curlsocktype) {
    static_cast<Transfer*>(transfer)->sockets.push_back(socket);
    return CURL_SOCKOPT_OK;
}

/// Returns how many bytes of the request the service has acknowledged. Bytes in the system's send buffer do not count,
/// since a slow connection may need more than a minute to send them.
curl_off_t DeliveredBytes(const Transfer& transfer) {
    curl_off_t bytes = 0;
    curl_easy_getinfo(transfer.easy, CURLINFO_SIZE_UPLOAD_T, &bytes);
    for (const curl_socket_t socket : transfer.sockets) {
        int unacknowledged = 0;
        if (bytes > 0) ioctl(socket, TIOCOUTQ, &unacknowledged);
        bytes -= unacknowledged;
    }
    return bytes;
}

/// Timeout for the acknowledgement of data that was sent on a reused connection. Such connections fail silently after a
/// change of network. After the timeout, curl repeats the request on a new connection. New connections have no such
/// timeout, because a large save may need longer on a slow connection.
constexpr std::chrono::milliseconds ackTimeout{8'000};
/// Replaces `ackTimeout` while a large upload progresses: the network works then, but acknowledgements of other
/// requests may be late.
constexpr std::chrono::milliseconds ackTimeoutDuringUpload{30'000};

void SetAckTimeout(curl_socket_t socket, std::chrono::milliseconds timeout) {
    const auto milliseconds = unsigned(timeout.count());
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &milliseconds, sizeof milliseconds);
}

bool HasAckTimeout(curl_socket_t socket) {
    unsigned milliseconds = 0;
    socklen_t size = sizeof milliseconds;
    getsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &milliseconds, &size);
    return milliseconds > 0;
}

void SetUp(Transfer& transfer, const HttpClient::Limits& limits) {
    const HttpRequest& request = transfer.request;
    CURL* easy = transfer.easy;
    transfer.bodyLimit = limits.maxBodyBytes;
    curl_easy_setopt(easy, CURLOPT_PRIVATE, &transfer);
    curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_2TLS);
    curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L); // cancelling does not wait for an unresponsive DNS server
    // Uses a new connection for downloads and long uploads, because reused connections have a short timeout for
    // acknowledgements.
    if (request.isDownload || request.body.size() > minLongBody) {
        curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, 1L);
        curl_easy_setopt(easy, CURLOPT_FORBID_REUSE, 1L);
    }
    curl_easy_setopt(easy, CURLOPT_SOCKOPTFUNCTION, RecordSocket);
    curl_easy_setopt(easy, CURLOPT_SOCKOPTDATA, &transfer);
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPALIVE, 1L); // detects idle connections that are dead
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPIDLE, 10L);
    curl_easy_setopt(easy, CURLOPT_TCP_KEEPINTVL, 5L);
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT_MS, long(limits.connect.count()));
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer.error);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, ReceiveBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, ReceiveHeader);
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
            throw std::invalid_argument("a header must not contain line breaks");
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
            if (transfer->simulatedLatencyFrames > 0 && --transfer->simulatedLatencyFrames == 0)
                curl_multi_add_handle(multi, easy);
        int count = 0;
        curl_multi_perform(multi, &count);
        if (count > 0 && frameWait > frameWait.zero()) {
            curl_multi_poll(multi, nullptr, 0, int(frameWait.count()), nullptr);
            curl_multi_perform(multi, &count);
        }
        while (const CURLMsg* message = curl_multi_info_read(multi, &count))
            if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
        TimeOutIdleTransfers();
        AdjustAckTimeouts();
        if (!running.empty()) PumpAtNextFrame();
    }

    void TimeOutIdleTransfers() {
        const auto now = std::chrono::steady_clock::now();
        std::vector<CURL*> idle;
        for (const auto& [easy, transfer] : running) {
            const curl_off_t deliveredBytes = DeliveredBytes(*transfer);
            if (std::exchange(transfer->deliveredBytes, deliveredBytes) != deliveredBytes)
                transfer->lastActive = now, ++progressCount;
            if (now - transfer->lastActive > limits.idleTimeout) idle.push_back(easy);
        }
        for (CURL* easy : idle) Finish(easy, CURLE_OPERATION_TIMEDOUT);
    }
    void AdjustAckTimeouts() {
        const auto now = std::chrono::steady_clock::now();
        const bool isUploading = std::ranges::any_of(running, [&](const auto& entry) {
            const Transfer& transfer = *entry.second;
            return transfer.request.body.size() > minLongBody && now - transfer.lastActive < ackTimeout;
        });
        // Forgets closed sockets. All sockets in this set had a timeout when they were added, so one without a timeout
        // has been closed.
        std::erase_if(reusableSockets, [](curl_socket_t socket) { return !HasAckTimeout(socket); });
        for (const curl_socket_t socket : reusableSockets)
            SetAckTimeout(socket, isUploading ? ackTimeoutDuringUpload : ackTimeout);
    }
    void CancelRequests() {
        std::vector<CURL*> requests;
        for (const auto& [easy, transfer] : running)
            if (!transfer->request.isDownload) requests.push_back(easy);
        for (CURL* easy : requests) Finish(easy, CURLE_OPERATION_TIMEDOUT);
    }

    /// Calls Pump in the next frame. Does nothing if this call is already planned. If a restart of the game drops the
    /// planned call, `pendingPump` expires, and the next request plans a new one.
    void PumpAtNextFrame() {
        if (!pendingPump.expired()) return;
        auto token = std::make_shared<char>();
        pendingPump = token;
        MainLoop::Get().AtNextFrame([self = weak_from_this(), token = std::move(token)]() mutable {
            token.reset();
            if (const auto transfers = self.lock()) transfers->Pump();
        });
    }

    void Finish(CURL* easy, CURLcode result) {
        const auto found = running.find(easy);
        const auto transfer = std::move(found->second);
        running.erase(found);
        curl_socket_t socket = CURL_SOCKET_BAD;
        curl_easy_getinfo(easy, CURLINFO_ACTIVESOCKET, &socket);
        SetAckTimeout(socket, ackTimeout);
        reusableSockets.insert(socket);
        curl_multi_remove_handle(multi, easy);
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        HttpReply& reply = transfer->reply;
        reply.status = int(status);
        if (transfer->isBodyTooLong)
            reply.error = "the response is too long";
        else if (result != CURLE_OK)
            reply.error = transfer->error[0] ? transfer->error : curl_easy_strerror(result);
        transfer->promise.Resolve(std::move(reply));
    }

    const Limits limits;
    std::chrono::milliseconds frameWait{0};
    int simulatedLatencyFrames = 0;
    int progressCount = 0;
    CURLM* multi;
    std::unordered_map<CURL*, std::unique_ptr<Transfer>> running;
    std::set<curl_socket_t> reusableSockets; // sockets of connections that have answered a request
    std::weak_ptr<char> pendingPump;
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
    if (HostOf(request.url).empty()) throw std::invalid_argument("not an http or https URL");
    auto transfer = std::make_unique<Transfer>();
    transfer->request = std::move(request);
    transfer->progressCount = &transfers->progressCount;
    SetUp(*transfer, transfers->limits);
    auto reply = transfer->promise.Wait();
    transfer->simulatedLatencyFrames = transfers->simulatedLatencyFrames;
    if (transfer->simulatedLatencyFrames == 0)
        if (const auto error = curl_multi_add_handle(transfers->multi, transfer->easy); error != CURLM_OK)
            throw std::runtime_error(curl_multi_strerror(error));
    transfers->running.emplace(transfer->easy, std::move(transfer));
    transfers->PumpAtNextFrame();
    return reply;
}

void HttpClient::CancelRequests() { transfers->CancelRequests(); }
int HttpClient::ProgressCount() const { return transfers->progressCount; }
bool HttpClient::IsBusy() const { return !transfers->running.empty() && !transfers->pendingPump.expired(); }
void HttpClient::SetFrameWait(std::chrono::milliseconds frameWait, int simulatedLatencyFrames) {
    transfers->frameWait = frameWait;
    transfers->simulatedLatencyFrames = simulatedLatencyFrames;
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
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char code = 0;
        const std::string_view digits = text.substr(std::min(i + 1, text.size()), 2);
        const auto end = digits.data() + digits.size();
        const bool isEscaped =
            text[i] == '%' && digits.size() == 2 && std::from_chars(digits.data(), end, code, 16).ptr == end;
        decoded += isEscaped ? char(code) : text[i] == '+' ? ' ' : text[i];
        if (isEscaped) i += 2;
    }
    return decoded;
}

} // namespace platform
