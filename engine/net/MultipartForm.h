#pragma once

#include <string>
#include <string_view>

namespace Engine
{

// The body of a request that sends texts and files.
//
//     MultipartForm form;
//     form.Add("file", picture, "image/png", "screen.png");
//     http.SendAsync({.Url = url, .ContentType = form.ContentType(), .Body = form.Body()});
class MultipartForm
{
public:
    MultipartForm();

    // A part is a file when that has a name.
    void Add(std::string_view name, std::string_view content,
             std::string_view contentType = "text/plain; charset=utf-8", std::string_view fileName = {});

    std::string ContentType() const { return "multipart/form-data; boundary=" + _boundary; }
    std::string Body() const { return _parts + "--" + _boundary + "--\r\n"; }

private:
    std::string _boundary;
    std::string _parts;
};

} // namespace Engine
