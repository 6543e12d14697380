#pragma once

#include "app/net/StorageUrl.h"
#include "app/util/Holds.h"
#include "platform/net/HttpClient.h"

#include <map>
#include <string>

namespace client {

struct HttpResponse {
    int StatusCode = 0;
    bool Success = false;
    std::string Bytes; ///< the body, whether text or not
    std::string Error; ///< of the connection
    std::string Url;   ///< with all its parameters
    std::map<std::string, std::string> ResponseHeaders;

    std::string ErrorDetails() const;
};

struct HttpOptions {
    platform::NamedTexts queryParams;
    bool cacheBust = false; ///< adds a parameter that no earlier request had
    platform::NamedTexts headers;
    bool retry = false;
    bool fourOhThreeIsFine = false;
    bool hasBakedQueryString = false; ///< the address has parameters already
    bool isDownload = false;          ///< goes on when patience has ended
};

/// How the game talks to every service. What goes wrong on the way is an unsuccessful response, never an exception.
class HttpRequestManager : public platform::Object {
public:
    platform::Task<HttpResponse> Get(std::string url, HttpOptions options);
    /// JSON. Without any it is a Get.
    platform::Task<HttpResponse> Post(std::string url, std::string postBody, HttpOptions options);
    platform::Task<HttpResponse> PostBytes(std::string url, std::string bytes, HttpOptions options);
    platform::Task<HttpResponse> Put(std::string url, std::string bytes, HttpOptions options);
    /// Reads or writes a stored file.
    platform::Task<HttpResponse> Execute(StorageUrl url, std::string data = {});

    /// Without patience nothing has an answer: neither what was asked already nor what is asked from now on.
    void SetPatient(bool value);
    bool IsPatient() const { return isPatient; }
    /// Whether somebody waits for an answer now. A download counts only as long as somebody holds this for it.
    bool IsAwaited() const { return awaited.IsAny(); }
    Holds::Hold Await() const { return awaited.Take(); }

private:
    platform::Task<HttpResponse> Send(platform::HttpRequest request, HttpOptions options);
    platform::Task<HttpResponse> SendOnce(platform::HttpRequest request, bool fourOhThreeIsFine);

    Holds awaited;
    bool isPatient = true;
};

/// The beginning of addresses on a host of which only the name is known: encrypted, except on this very machine.
std::string AddressOfHost(std::string_view host);
/// Whether an address that somebody else named may be asked: it is encrypted, or on this very machine.
bool IsSafeAddress(const std::string& url);

} // namespace client
