/*
 * Posts JSON by HTTP to a port of this machine and returns the status and body of the answer, with
 * curl in between. One handle serves all posts of a Phone, so a connection can be used again, and
 * posts must follow one another rather than overlap.
 */
#pragma once

#include <curl/curl.h>

#include <string>

#include "service/services.h"

// A game of another process, as the services see it.
class Phone {
public:
    explicit Phone(std::uint16_t port) : _base("http://127.0.0.1:" + std::to_string(port)), _curl(curl_easy_init()) {}
    ~Phone() { curl_easy_cleanup(_curl); }
    Phone(const Phone&) = delete;

    service::Reply Post(const std::string& path, const std::string& body)
    {
        service::Reply reply;
        auto* headers = curl_slist_append(nullptr, "Content-Type: application/json");
        headers = curl_slist_append(headers, "Expect:");  // no waiting for leave to send
        curl_easy_setopt(_curl, CURLOPT_URL, (_base + path).c_str());
        curl_easy_setopt(_curl, CURLOPT_HTTPHEADER, headers);
        curl_easy_setopt(_curl, CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
        // Copies as many bytes as the size set before it; with the two lines swapped, curl would
        // stop at the first zero byte.
        curl_easy_setopt(_curl, CURLOPT_COPYPOSTFIELDS, body.c_str());
        curl_easy_setopt(_curl, CURLOPT_WRITEDATA, &reply.Body);
        // The plus makes a plain function pointer of the lambda, since a variadic call doesn't
        // convert it by itself.
        curl_easy_setopt(
            _curl, CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, std::string* to) {
                to->append(data, size);
                return size;
            });
        long status = 0;
        // The status stays 0 when the transfer fails.
        if (curl_easy_perform(_curl) == CURLE_OK) curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
        curl_slist_free_all(headers);
        reply.Status = static_cast<int>(status);
        return reply;
    }

private:
    std::string _base;
    CURL* _curl;
};
