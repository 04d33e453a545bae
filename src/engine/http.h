#pragma once

#include "engine/app.h"

namespace eng {
enum class NetError { None, NoHost, NoConnection, Timeout, Cancelled };   // an HTTP error status is not a NetError
using Form = std::vector<std::pair<std::string, std::string>>;            // order is kept
struct Request {
  std::string url{}, method{"GET"}, body{}, type{"text/plain"};  Form form{};   // form set: sent percent-encoded as a POST
  float timeout{6};  int retries{3};  float pause{2};                     // seconds per attempt, further attempts, seconds between them
  bool repeatable{};                            // a POST that may be sent twice; others are repeated only when surely not sent
  std::string saveTo{};                         // download to this file; timeout then means silence, not the whole transfer
  std::function<void(int attempt, const Reply&)> onRetry{}; };            // attempt from 0
struct Reply { int status{}; std::string body{}; NetError error{}; std::string text{}; float delay{}; bool ok() const; };   // delay: for Setup::server
Task<Reply> send(Request);                      // cancel the scope to drop it
struct Ping { std::string ip; float ms{}; };
Task<std::optional<Ping>> ping(std::string host);       // name looked up, one connection opened and closed
std::string query(const Form&);  std::string encodePart(std::string_view);   // "a=1&b=x%20y"
std::string urlPath(std::string_view url);       // "/a/b"
struct Net { bool logRequests{}; };              // ins<Net>()
}
