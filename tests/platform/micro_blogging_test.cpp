#include "platform/micro_blogging.h"
#include "support/played_service.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

TEST(MicroBlogging, AuthorizesTheUserAndPostsForHim) {
    PlayedService service({{"POST /oauth/request_token", "oauth_token=request&oauth_token_secret=r"},
                           {"POST /oauth/access_token", "oauth_token=access%2F1&oauth_token_secret=a"},
                           {"POST /1.1/statuses/update.json", "{}"}});
    MicroBlogging blog(service.address(), {"program", "p"});
    EXPECT_EQ(blog.RequestAuthorization(), service.address() + "/oauth/authorize?oauth_token=request");
    const MicroBlogging::Keys user = blog.RequestAccessToken("4711");
    EXPECT_EQ(user.key, "access/1");
    blog.Tweet("Jobs & more: 100%", user);
    const QByteArray& sent = service.requests.last();
    EXPECT_TRUE(sent.endsWith("status=Jobs%20%26%20more%3A%20100%25")) << sent.constData();
    EXPECT_TRUE(sent.contains("oauth_signature=\"")) << sent.constData();

    service.answers = {{"status=again", "duplicate", 403}};
    try {
        blog.Tweet("again", user);
        FAIL();
    } catch (const ServiceError& error) {
        EXPECT_EQ(error.text, "duplicate");
    }
}
