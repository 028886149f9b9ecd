/*
 * Asks a played service over HTTP and HTTPS and compares both what was sent, byte by byte where it
 * matters, and what comes back. Success is the returned text; failures arrive as ServiceError,
 * which a helper turns into its sentence. SOAP calls are tested on top of the same service, with
 * answers chosen by a piece of text in the request.
 */
#include "platform/web_service.h"
#include "support/certificate.h"
#include "support/played_service.h"
#include "support/print_text.h"

#include <QTemporaryDir>
#include <QXmlStreamReader>
#include <gtest/gtest.h>

// An empty result means that nothing was thrown. Exceptions of another type pass through and fail
// the test.
static QString failure(const std::function<void()>& work) {
    try {
        work();
        return {};
    } catch (const ServiceError& error) {
        return error.text;
    }
}

TEST(WebService, IsAskedAndKeepsItsConnection) {
    QTemporaryDir folder;
    const Certificate certificate(folder);
    PlayedService service({{"id=7", "taken", 200, 50}}, &certificate);
    // The same question three times, so that the count of connections below can show that one was
    // used for all of them.
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(askService({.address = service.address("/api?v=2"),
                              .fields = {{"zip", "60601"}, {"name", "O'Hara & Søn = 100%+"}, {"id", "7"}},
                              .user = "anna",
                              .password = "s:3"}),
                  "taken");
    EXPECT_EQ(service.connections(), 1);
    const QByteArray& sent = service.requests.last();
    EXPECT_TRUE(sent.startsWith("POST /api?v=2 ")) << sent.constData();
    // The password itself holds a colon. That is allowed, since Basic authorization parts name and
    // password at the first one.
    EXPECT_TRUE(sent.contains("Authorization: Basic " + QByteArray("anna:s:3").toBase64())) << sent.constData();
    // The fields keep their order. A space becomes %20 and a plus sign %2B, so neither can be
    // taken for the other, and "ø" is sent as its two UTF-8 bytes.
    EXPECT_TRUE(sent.endsWith("\r\nzip=60601&name=O%27Hara%20%26%20S%C3%B8n%20%3D%20100%25%2B&id=7")) << sent.constData();
}

// Whatever isn't a clear success is a failure, and its text tells no secret.
TEST(WebService, FailsInAllOtherCases) {
    QTemporaryDir folder;
    auto certificate = std::make_unique<Certificate>(folder);
    PlayedService secure({{"", "taken"}}, certificate.get());
    certificate.reset(); // nobody knows it any more
    // The redirect is there to show that it counts as a failure and isn't followed. The address
    // /nowhere has no entry and so gets the 404.
    PlayedService service({{"/error", "down for repair", 503}, {"/moved", "elsewhere", 302}, {"/silent", "", PlayedService::Silent}});
    // Each sentence needs to hold just this part, since the rest may come from the network
    // library.
    const struct {
        QString address;
        const char* says;
    } cases[] = {{service.address("/error"), "The service localhost refuses: error 503"},
                 {service.address("/moved"), "error 302"},
                 {service.address("/nowhere"), "error 404"},
                 {service.address("/silent"), "The service localhost doesn't answer."},
                 {secure.address(), "certificate"},
                 {"http://localhost:1", "connect"},
                 {"file:///etc/passwd", "isn't the address of a service"},
                 {"ftp://localhost/x", "not supported"},
                 {"", "isn't the address of a service"}};
    for (const auto& [address, says] : cases) {
        // Each request carries the password, so each of the sentences is checked for it. The short
        // silence keeps the mute service from holding up the test.
        const QString text = failure([&] { askService({.address = address, .fields = {{"password", "s3cret"}}, .silence = 1}); });
        EXPECT_TRUE(text.contains(says)) << address.toStdString() << ": " << text.toStdString();
        EXPECT_FALSE(text.contains("s3cret"));
    }
}

TEST(WebService, SpeaksSoap) {
    // The request for BOB holds the texts of the first two entries, and the test expects the
    // answer of the first, so their order matters. The answers come with and without namespaces,
    // and both kinds must be understood.
    PlayedService service({{"<ContactCode>BOB", "<a><Contact_UpdateResponse><ErrorMessage>Contact Code Does Not Exist.</ErrorMessage>"
                                                "</Contact_UpdateResponse></a>"},
                           {"<Contact_Update ", "<s:Envelope xmlns:s='s'><s:Body><Contact_UpdateResponse xmlns='http://jobs/'>"
                                                "<ErrorMessage/></Contact_UpdateResponse></s:Body></s:Envelope>"},
                           {"<Branch_Add ", "<a><Fault><faultstring>No such account</faultstring></Fault></a>", 500},
                           {"<Job_Inactivate ", "<html>Welcome</html>"}});
    const auto call = [&](const char* operation, const char* code) {
        return callSoap(service.address("/admin.asmx"), "http://jobs/", operation, {{"Username", "u"}, {"ContactCode", code}});
    };
    // An empty ErrorMessage is the service's way to say that all went well, so the result is
    // empty. The code is made of characters that would break the XML if they weren't escaped.
    EXPECT_EQ(call("Contact_Update", "<A&B>"), "");
    // This refers to an element of the list, to which the next call adds; it has to be used up
    // before that.
    const QByteArray& sent = service.requests.last();
    EXPECT_TRUE(sent.contains("SOAPAction: \"http://jobs/Contact_Update\"")) << sent.constData();
    EXPECT_TRUE(sent.contains("<Username>u</Username><ContactCode>&lt;A&amp;B&gt;</ContactCode>")) << sent.constData();
    QXmlStreamReader document(sent.mid(sent.indexOf("\r\n\r\n") + 4));
    QStringList elements;
    // Reads to the end, so that an error anywhere in the document shows. The names in order prove
    // that the envelope has nothing besides the operation and its two fields.
    while (!document.atEnd())
        if (document.readNext() == QXmlStreamReader::StartElement) elements += document.qualifiedName().toString();
    EXPECT_EQ(elements.join(' '), "soap:Envelope soap:Body Contact_Update Username ContactCode") << document.errorString().toStdString();
    EXPECT_FALSE(document.hasError());
    // What the service says about the data comes back as the result, whereas a fault, as below, is
    // thrown.
    EXPECT_EQ(call("Contact_Update", "BOB"), "Contact Code Does Not Exist.");
    // The fault comes with status 500, but its own text is worth more to the user than the number.
    EXPECT_EQ(failure([&] { call("Branch_Add", ""); }), "No such account");
    // A page with status 200 is no success if it lacks the response element, as when a proxy or a
    // login page answers instead.
    EXPECT_EQ(failure([&] { call("Job_Inactivate", ""); }), "The answer of the service localhost can't be read.");
}
