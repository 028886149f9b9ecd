/*
 * Plays a service through an OAuth 1.0 sign-on and a post, then reckons the signature of each of
 * the three requests again from the raw text that arrived. The calls must run in this order,
 * because the token secret from one answer goes into the key that signs the next request. The
 * played service keeps what was sent, and expectSigned takes those requests apart afterwards.
 */
#include "platform/micro_blogging.h"
#include "support/played_service.h"
#include "support/print_text.h"

#include <gtest/gtest.h>

#include <QMessageAuthenticationCode>
#include <QRegularExpression>

// As the service reckons it from what has come, with the secrets of the program and of the user.
static void expectSigned(const QByteArray& request, const QString& address, const QByteArray& secrets, const char* told) {
    const QString text = QString::fromUtf8(request);
    static const QRegularExpression field("(oauth_\\w+)=\"([^\"]*)\"");
    // What follows the first blank line is the form, whose fields are signed together with those
    // of the header. An empty body must add no field, hence the skipping of empty parts.
    QStringList fields = text.section("\r\n\r\n", 1).split('&', Qt::SkipEmptyParts);
    QString signature;
    QStringList names;
    for (const auto& match : field.globalMatch(text.section("\r\n\r\n", 0, 0))) {
        // Cuts off the six characters of "oauth_". The names aren't sorted here, so the comparison
        // below also fixes their order in the header.
        names += match.captured(1).mid(6);
        // The signature can't cover itself, so it is kept apart and decoded. The other values stay
        // percent-encoded, as the signed text needs them.
        if (match.captured(1) == "oauth_signature")
            signature = QUrl::fromPercentEncoding(match.captured(2).toUtf8());
        else
            fields += match.captured(1) + '=' + match.captured(2);
    }
    EXPECT_EQ(names.join(' '), told);
    // OAuth signs the fields in sorted order. The joined list is then encoded once more, so a
    // "%2F" within a value is covered as "%252F".
    fields.sort();
    const QByteArray covered =
        "POST&" + QUrl::toPercentEncoding(address + text.section(' ', 1, 1)) + '&' + QUrl::toPercentEncoding(fields.join('&'));
    EXPECT_EQ(signature, QString::fromLatin1(QMessageAuthenticationCode::hash(covered, secrets, QCryptographicHash::Sha1).toBase64()))
        << request.constData();
}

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
    ASSERT_EQ(service.requests.size(), 3);
    // The key is the program's secret, "&" and the token's secret. The first request has no token
    // yet, so its key ends with the "&".
    for (const auto& [request, secrets, told] :
         {std::tuple{0, "p&", "callback consumer_key nonce signature signature_method timestamp version"},
          {1, "p&r", "consumer_key nonce signature signature_method timestamp token verifier version"},
          {2, "p&a", "consumer_key nonce signature signature_method timestamp token version"}})
        expectSigned(service.requests[request], service.address(), secrets, told);
    EXPECT_TRUE(service.requests[0].contains("oauth_callback=\"oob\"")) << "the user types a number";
    EXPECT_TRUE(service.requests[1].contains("oauth_verifier=\"4711\"") && sent.contains("oauth_token=\"access%2F1\"")) << sent.constData();

    service.answers = {{"status=again", "duplicate", 403}};
    try {
        blog.Tweet("again", user);
        FAIL();
    } catch (const ServiceError& error) {
        EXPECT_EQ(error.text, "duplicate");
    }
}
