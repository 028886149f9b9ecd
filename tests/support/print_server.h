/*
 * Plays a CUPS server by giving a PlayedService prepared IPP answers and pointing the CUPS library
 * at its address. The service is made and destroyed inside `thread_`, through `place_`, because
 * its sockets need that thread's event loop while the test's own thread is blocked in a call to
 * CUPS.
 */
#pragma once

#include "support/played_service.h"

#include <QLibrary>
#include <QThread>

#include <memory>

// The computer's print server, with one printer, which reaches to three quarters of an inch from the edges. It answers from a thread of its
// own: who asks it waits.
class PrintServer {
public:
    enum Jobs { Refused, Taken };
    explicit PrintServer(const QByteArray& printer, Jobs jobs = Refused) {
        const auto entry = [](char kind, const QByteArray& name, const QByteArray& value) {
            // IPP puts a length of two bytes before each name and value. The first is zero here,
            // so texts must stay below 256 bytes: "job-id" gets 0 and 6.
            const auto counted = [](const QByteArray& text) { return '\0' + QByteArray(1, char(text.size())) + text; };
            return kind + counted(name) + counted(value);
        };
        place_.moveToThread(&thread_);
        thread_.start();
        const auto begin = [&] {
            service_ = std::make_unique<PlayedService>(QList<PlayedService::Answer>());
            const QByteArray address = service_->address("/printers/desk").replace("http:", "ipp:").toLatin1();
            const QByteArray taken = QByteArray::fromHex("020000000000000101") + entry(0x47, "attributes-charset", "utf-8") +
                                     entry(0x48, "attributes-natural-language", "en");
            const QByteArray about =
                taken + '\4' + entry(0x42, "printer-name", printer) + entry(0x45, "printer-uri-supported", address) + '\3';
            // The length 4 is given because the value begins with a zero byte, where a plain C
            // string would end.
            const QByteArray job = taken + '\2' + entry(0x21, "job-id", QByteArray("\0\0\0\7", 4)) + '\3';
            // The first fitting answer wins. A print job is a POST too, so "job-name" has to stand
            // before "POST ".
            service_->answers = {{"job-name", jobs == Taken ? job : QByteArray::fromHex("020005060000000103")},
                                 {"POST ", about},
                                 {"GET ", "*PPD-Adobe: \"4.3\"\n*LanguageVersion: English\n*LanguageEncoding: ISOLatin1\n*ModelName: "
                                          "\"Any\"\n*OpenUI *PageSize: PickOne\n*DefaultPageSize: Letter\n"
                                          "*PageSize Letter/US Letter: \"\"\n*CloseUI: *PageSize\n*DefaultImageableArea: Letter\n"
                                          "*ImageableArea Letter/US Letter: \"54 54 558 738\"\n*DefaultPaperDimension: Letter\n"
                                          "*PaperDimension Letter/US Letter: \"612 792\"\n"}};
        };
        // Blocks until the service listens: `begin` refers to locals of this constructor, and the
        // address is needed next.
        QMetaObject::invokeMethod(&place_, begin, Qt::BlockingQueuedConnection);
        use(service_->address().remove("http://").toLatin1().constData());
    }
    ~PrintServer() {
        // Null brings back the default server. Then the service goes while its thread still
        // handles events; after quit() the blocking call would wait forever.
        use(nullptr);
        QMetaObject::invokeMethod(
            &place_, [this] { service_.reset(); }, Qt::BlockingQueuedConnection);
        thread_.quit();
        thread_.wait();
    }

private:
    static void use(const char* server) {
        // Looks the function up at run time, so the tests needn't be linked with CUPS.
        reinterpret_cast<void (*)(const char*)>(QLibrary::resolve(QString("cups"), 2, "cupsSetServer"))(server);
    }
    QThread thread_;
    QObject place_;
    std::unique_ptr<PlayedService> service_;
};
