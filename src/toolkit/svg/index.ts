/** The SVG back end, a script of its own. The toolkit finds its classes by their type names when it draws. */
export {}
