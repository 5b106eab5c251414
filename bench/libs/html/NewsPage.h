#pragma once

#include <string>

/// Returns a news page of about the given length in bytes, with a style sheet, headings, paragraphs, links, lists and
/// tables.
inline std::string NewsPage(size_t length) {
    std::string page = R"(<html><head><style>
        body { font: 12pt Default; color: #dde6f0 } h1 { color: #ffcc33; text-align: center }
        .card { margin: 8px; padding: 12px; background-color: #102030; border: 1px solid #304050 }
        .card p { line-height: 1.4 } .card a:hover { color: #ffffff } ul > li { margin: 4px 0 }
        @media (orientation: portrait) { .card { margin: 2px } }
        </style></head><body>)";
    while (page.size() < length) {
        page += R"(<div class="card"><h1>Patch notes</h1><p>Pilots, the <b>new season</b> brings <i>three aircraft</i>,
            a map over the northern sea &amp; shorter queues. <a href="https://example.com/news">Read more</a></p>
            <ul><li>Missiles turn tighter</li><li>Clouds hide you from radar</li></ul>
            <table border="1"><tr><td>Range</td><td align="right">4,500 m</td></tr></table></div>)";
    }
    return page + "</body></html>";
}
