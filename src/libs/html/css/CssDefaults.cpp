/*
 * Holds two built-in style sheets as plain CSS text, which has to be parsed before use. The first
 * gives HTML elements their basic look, and the second adds further elements and changes some
 * values of the first. They are raw string literals, so the backslash in "\A" reaches the CSS
 * parser, where it stands for a line break.
 */
#include "libs/html/css/CssDefaults.h"

namespace Html {

// Order matters where rules set the same property with equal weight. For lists, the shorthand
// "margin: 1.12em 0" sets the left margin to 0, and the later "margin-left: 40px" indents them;
// the other way round, the indent would be lost. In the same way, the colours of hr must follow
// its border shorthand. Margins in em refer to the element's own font size: in a parent with 12
// pixels, h1 has 24 pixels and a margin of .67 × 24, about 16 pixels.
const std::string_view CssDefaults::DefaultStyleSheet = R"(
    html, address, blockquote, body, dd, div, dl, dt, fieldset, form, frame, frameset, h1, h2, h3, h4, h5, h6,
    noframes, ol, p, ul, center, dir, menu, pre { display: block }
    li { display: list-item }
    head { display: none }
    table { display: table }
    tr { display: table-row }
    thead { display: table-header-group }
    tbody { display: table-row-group }
    tfoot { display: table-footer-group }
    col { display: table-column }
    colgroup { display: table-column-group }
    td, th { display: table-cell }
    caption { display: table-caption }
    th { font-weight: bolder; text-align: center }
    caption { text-align: center }
    body { margin: 8px }
    h1 { font-size: 2em; margin: .67em 0 }
    h2 { font-size: 1.5em; margin: .75em 0 }
    h3 { font-size: 1.17em; margin: .83em 0 }
    h4, p, blockquote, ul, fieldset, form, ol, dl, dir, menu { margin: 1.12em 0 }
    h5 { font-size: .83em; margin: 1.5em 0 }
    h6 { font-size: .75em; margin: 1.67em 0 }
    h1, h2, h3, h4, h5, h6, b, strong { font-weight: bolder }
    blockquote { margin-left: 40px; margin-right: 40px }
    i, cite, em, var, address { font-style: italic }
    pre, tt, code, kbd, samp { font-family: monospace }
    pre { white-space: pre }
    button, textarea, input, select { display: inline-block }
    big { font-size: 1.17em }
    small, sub, sup { font-size: .83em }
    sub { vertical-align: sub }
    sup { vertical-align: super }
    table { border-spacing: 2px; }
    thead, tbody, tfoot, tr { vertical-align: middle }
    td, th { vertical-align: inherit }
    s, strike, del { text-decoration: line-through }
    hr { border: 1px inset; }
    ol, ul, dir, menu, dd { margin-left: 40px }
    ol { list-style-type: decimal }
    ol ul, ul ol, ul ul, ol ol { margin-top: 0; margin-bottom: 0 }
    ol ul, ul ul { list-style-type: circle }
    ul ul ul, ol ul ul, ul ol ul { list-style-type: square }
    u, ins { text-decoration: underline }
    br:before { content: "\A" }
    :before, :after { white-space: pre-line }
    center { text-align: center }
    :link, :visited { text-decoration: underline }
    :focus { outline: thin dotted invert }

    /* Direction of text */
    BDO[DIR="ltr"] { direction: ltr; unicode-bidi: bidi-override }
    BDO[DIR="rtl"] { direction: rtl; unicode-bidi: bidi-override }
    *[DIR="ltr"] { direction: ltr; unicode-bidi: embed }
    *[DIR="rtl"] { direction: rtl; unicode-bidi: embed }

    @media print {
        h1 { page-break-before: always }
        h1, h2, h3, h4, h5, h6 { page-break-after: avoid }
        ul, ol, dl { page-break-before: avoid }
    }

    /* Our own */
    a { color: #0055BB; text-decoration:underline }
    table { border-color:#dfdfdf; }
    td, th { border-color:#dfdfdf; overflow: hidden; }
    style, title, script, link, meta, area, base, param { display:none }
    hr { border-top-color: #9A9A9A; border-left-color: #9A9A9A; border-bottom-color: #EEEEEE;
         border-right-color: #EEEEEE; }
    pre { font-size: 10pt; margin-top: 15px; }

    /* Boxes with further explanations */
    .htmltooltip { border:solid 1px #767676; background-color:white; background-gradient:#E4E5F0; padding: 8px;
                   Font: 9pt Tahoma; }
)";

// Elements are inline in CSS unless a rule says otherwise, so without the first rule these
// sections would run into the text around them. Lists keep their indent of 40 pixels, but as
// padding. The left margin must be set to 0 along with it, or the 40 pixels from DefaultStyleSheet
// would add up to 80. The rule for mark sets both colours, so that its text stays readable on
// yellow whatever text colour the page uses around it.
const std::string_view CssDefaults::ShownPages = R"(
    article, aside, details, dialog, figcaption, figure, footer, header, hgroup, legend, main, nav, optgroup, option,
    search, section, summary { display: block }
    template, datalist, svg { display: none }
    figure { margin: 1em 40px }
    ol, ul, dir, menu { margin-left: 0; padding-left: 40px }
    hr { margin: .7em 0 }
    mark { background-color: #ffff00; color: #000000 }
    summary { font-weight: bold }
)";

}  // namespace Html
