/*
 * Posts a form or a text to a web service and returns the bytes of its answer. askService chooses
 * the body and runs the transfer in the background, where take gathers the answer and Patience
 * ends a silent connection. callSoap builds an XML envelope, sends it through askService and reads
 * the outcome with textOf. A refusal's ServiceError carries the answer along, so that callSoap can
 * find the service's own explanation in it.
 */
#include "platform/web_service.h"

#include "platform/background_work.h"
#include "platform/curl.h"

#include <QDeadlineTimer>
#include <QUrl>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

// Curl calls this for each piece that arrives; returning another number than it was given would
// abort the transfer.
static std::size_t take(char* data, std::size_t size, std::size_t count, void* answer) {
    static_cast<QByteArray*>(answer)->append(data, qsizetype(size * count));
    return size * count;
}

QByteArray FormOf(const ServiceFields& fields) {
    QByteArrayList pairs;
    // Names and values are encoded before joining, so their own signs can't split a pair: "a b"
    // with "1&2" becomes "a%20b=1%262".
    for (const auto& [name, value] : fields) pairs.append(QUrl::toPercentEncoding(name) + '=' + QUrl::toPercentEncoding(value));
    return pairs.join('&');
}

// Ends a transfer in which nothing has moved for a while.
struct Patience {
    const int seconds;
    curl_off_t moved = 0;
    QDeadlineTimer end{seconds * 1000};

    static int isOver(void* self, curl_off_t, curl_off_t received, curl_off_t, curl_off_t sent) {
        Patience& patience = *static_cast<Patience*>(self);
        // The sum of both directions is compared with the last one. With 60 seconds, a byte moved
        // after 59 gives it another 60.
        if (std::exchange(patience.moved, received + sent) != received + sent) patience.end.setRemainingTime(patience.seconds * 1000);
        // True, as a value other than 0, makes curl abort.
        return patience.end.hasExpired();
    }
};

QByteArray askService(const ServiceRequest& request) {
    const QUrl address(request.address.startsWith("//") ? "http:" + request.address : request.address);
    if (address.host().isEmpty()) throw ServiceError(QString("\"%1\" isn't the address of a service.").arg(request.address));
    // Curl doesn't copy the body, so it has to outlive run().
    const QByteArray body = request.document.isEmpty() ? FormOf(request.fields) : request.document;
    QByteArray answer;
    runInBackground([&] {
        KeptCurl kept; // a list of people is sent to a service one by one
        Curl& curl = *kept;
        curl.begin(address);
        Patience patience{request.silence};
        curl.set(CURLOPT_XFERINFOFUNCTION, Patience::isOver);
        curl.set(CURLOPT_XFERINFODATA, static_cast<void*>(&patience));
        // Curl calls isOver only with this set to 0.
        curl.set(CURLOPT_NOPROGRESS, 0L);
        // An empty "Expect:" stops curl from waiting for the server's consent before it sends a
        // larger body.
        curl_slist* headers = curl_slist_append(nullptr, "Expect:");
        for (const QByteArray& header : request.headers) headers = curl_slist_append(headers, header.constData());
        // Curl keeps only the pointer: the list is freed after run(), also when something throws.
        const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> owned(headers, curl_slist_free_all);
        curl.set(CURLOPT_HTTPHEADER, headers);
        curl.set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
        curl.set(CURLOPT_POSTFIELDS, body.constData());
        curl.setLogin(request.user, request.password);
        curl.set(CURLOPT_WRITEFUNCTION, take);
        curl.set(CURLOPT_WRITEDATA, static_cast<void*>(&answer));
        curl.run();
        if (const long status = curl.status(); status < 200 || status > 299)
            throw ServiceError(QString("The service %1 refuses: error %2").arg(address.host()).arg(status), answer);
    });
    return answer;
}

// The text of the first element of this name, whatever its prefix; nothing without one.
static std::optional<QString> textOf(const QByteArray& xml, const QString& element) {
    QXmlStreamReader reader(xml);
    while (!reader.atEnd())
        if (reader.readNext() == QXmlStreamReader::StartElement && reader.name() == element)
            return reader.readElementText(QXmlStreamReader::IncludeChildElements);
    // Broken XML ends the loop too, and counts as not found.
    return {};
}

QString callSoap(const QString& address, const QString& space, const QString& operation, const ServiceFields& fields) {
    static const QString envelope = "http://schemas.xmlsoap.org/soap/envelope/";
    // Nothing is put between the two: "urn:a/" and "Send" give "urn:a/Send".
    ServiceRequest request{.address = address,
                           .headers = {"Content-Type: text/xml; charset=utf-8", "SOAPAction: \"" + (space + operation).toUtf8() + '"'}};
    QXmlStreamWriter writer(&request.document);
    writer.writeStartDocument();
    writer.writeNamespace(envelope, "soap");
    writer.writeStartElement(envelope, "Envelope");
    writer.writeStartElement(envelope, "Body");
    writer.writeStartElement(operation);
    // Written after the operation's start, it applies to that element and the fields inside it.
    writer.writeDefaultNamespace(space);
    for (const auto& [name, value] : fields) writer.writeTextElement(name, value);
    writer.writeEndDocument();

    QByteArray answer;
    try {
        answer = askService(request);
    } catch (const ServiceError& error) {
        if (const auto fault = textOf(error.answer, "faultstring")) throw ServiceError(*fault);
        throw;
    }
    // For "Send" a "SendResponse" must be there, or a stray page with status 200 would pass for
    // success.
    if (!textOf(answer, operation + "Response"))
        throw ServiceError(QString("The answer of the service %1 can't be read.").arg(QUrl(address).host()));
    return textOf(answer, "ErrorMessage").value_or(QString()).trimmed();
}
