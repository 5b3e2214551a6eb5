/*
 * Shows a page as the text that PageText makes of it, from a string or a fetched address.
 */
#include "game/ui/web_view_object.h"

#include "engine/web/http.h"
#include "game/ui/page_text.h"

namespace Orvane {

FIELDS(WebViewObject, Text, View)

void WebViewObject::LoadHTML(const std::string& html)
{
    Text->SetText(PageText(html));
    View->ScrollToTop();
    SetActive(true);
}

Stream<Unit> WebViewObject::LoadURL(const std::string& url)
{
    // Nothing is sent before somebody subscribes.
    return Defer([this, url] {
        return net::Send({.Address = url, .Timeout = 30}).Map([this](const net::HttpReply& reply) {
            // Throws before the label is touched, so the former page stays.
            if (reply.Outcome != net::HttpOutcome::Success) throw IOException("no page: " + reply.Error);
            LoadHTML(reply.Body);
            return Unit();
        });
    });
}

}
