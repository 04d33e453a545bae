/*
 * Turns a path and parameters into a signed request, and the server's reply into the JSON text of
 * its data. Get and Post build the form with signedForm, then ask sends it and open unwraps the
 * body; failures on the way become exceptions whose types the wrappers tell apart. GameFacade
 * supplies the user id, version, host and key, so these must be set before a request is made.
 */
#include "data/services/ServiceBase.h"

#include "engine/codec.h"
#include "engine/text.h"
#include "framework/GameFacade.h"

#include <algorithm>
#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace Tessel::Service {
namespace {

std::runtime_error failure(EServerErrorCode kind, std::string_view text) {
    return std::runtime_error(fmt::format("[{}]: {}", eng::nameOf(kind), text));
}

// Absent texts are dropped before signing, so the signature covers exactly the fields that are
// sent, uid and v included. It is computed before sign joins the form and does not cover itself.
eng::Form signedForm(Parameters parameters) {
    const auto& game = GameFacade::Ins();
    parameters.emplace_back("uid", game.UID);
    parameters.emplace_back("v", game.Settings.AppVer);
    eng::Form form;
    for (Parameter& parameter : parameters)
        if (parameter.Text) form.emplace_back(std::move(parameter.Name), std::move(*parameter.Text));
    form.emplace_back("sign", SignUtils::GetSign(form));
    return form;
}

std::string address(const std::string& path) { return GameFacade::Ins().Settings.Server().Host + "/api" + path; }

void logRetry(int attempt, const eng::Reply& reply) {
    eng::log(eng::Level::Log, fmt::format("Retry #{} Status {} Error: {}", attempt, reply.status, reply.text));
}

// A ServerException passes the catch below, as it is no Json exception. A missing or mistyped
// member, even inside a refusal, counts as a NetworkError instead.
std::string open(const std::string& body) {
    const eng::Json answer = eng::parseJson(body);
    if (!answer.is_object()) throw failure(EServerErrorCode::NetworkError, "the answer is not JSON");
    try {
        const auto& status = answer.at("status").get_ref<const std::string&>();
        const eng::Json& data = answer.at("data");
        if (status == "success") return data.dump();
        if (status == "fail")
            throw ServerException(data.at("error_code").get<int>(), data.at("error").get<std::string>());
    } catch (const eng::Json::exception& wrong) {
        throw failure(EServerErrorCode::NetworkError, wrong.what());
    }
    throw failure(EServerErrorCode::ServerError, body);
}

eng::Task<std::string> ask(eng::Request request) {
    eng::ins<eng::Net>().logRequests = GameFacade::Ins().Settings.APIEnvironment == APIEnvironment::QA;
    request.onRetry = logRetry;
    const eng::Reply reply = co_await eng::send(std::move(request));
    if (!reply.ok()) {
        const auto none = failure(EServerErrorCode::NetworkError, reply.text);
        // Only these two errors are taken as proof that nothing reached the server; after another
        // one the request may have been carried out already.
        if (reply.error == eng::NetError::NoHost || reply.error == eng::NetError::NoConnection)
            throw NotSent(none.what());
        throw none;
    }
    co_return open(reply.body);
}

}

Parameter::Parameter(std::string name, float number) : Name(std::move(name)), Text(eng::number(number)) {}

std::string SignUtils::GetSign(eng::Form form) {
    // The form is a copy, so sorting leaves the sender's order alone. Fields b=2 and a=1 are
    // joined as a=1&b=2.
    std::ranges::stable_sort(form, {}, &eng::Form::value_type::first);
    std::string joined;
    for (const auto& [name, text] : form) {
        if (!joined.empty()) joined += '&';
        joined += name + '=' + text;
    }
    return eng::md5(eng::md5(joined) + GameFacade::Ins().Settings.Server().AppKey);
}

eng::Task<std::string> ServiceBase::Get(std::string path, Parameters parameters) {
    eng::Form form = signedForm(std::move(parameters));
    // The order uid, v, sign becomes sign, uid, v. The form cannot be empty here, because
    // signedForm has added the sign.
    std::ranges::rotate(form, form.end() - 1);  // the signature comes first
    return ask({.url = address(path) + '?' + eng::query(form)});
}

eng::Task<std::string> ServiceBase::Post(std::string path, Parameters parameters) {
    return ask({.url = address(path), .form = signedForm(std::move(parameters))});
}

eng::Task<> ServiceBase::Download(std::string url, std::string file) {
    const eng::Reply reply = co_await eng::send({.url = std::move(url), .saveTo = std::move(file)});
    if (!reply.ok()) throw failure(EServerErrorCode::NetworkError, reply.text);
}

std::string ServiceBase::Member(std::string_view json, std::string_view name) {
    const eng::Json data = eng::parseJson(json);
    const auto member = data.is_object() ? data.find(name) : data.end();
    if (member == data.end()) throw std::runtime_error(fmt::format("the answer has no {}", name));
    // dump keeps the quotes of a string, so the result is JSON again and fits Decode.
    return member->dump();
}

// The template cannot serve a task without a value, since there is no optional of void.
eng::Task<> OrDefault(eng::Task<> task, eng::Level level) {
    try {
        co_await std::move(task);
    } catch (const std::exception& failure) {
        eng::log(level, failure.what());
    }
}

}
