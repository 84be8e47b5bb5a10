#include "online/WebService.h"

#include "core/text/YFormatter.h"
#include "io/Configuration.h"

YString GetWebServiceURL(const YString& script)
{
    const YString host = TrimmedCopy(GetWebServiceHost());

    // Whoever writes "https://" expects a secrecy that the requests do not have.
    if (host.IsEmpty() || host.Find(u'/') >= 0) {
        return {};
    }
    return FormatText("http://{0}/{1}", host, script);
}
